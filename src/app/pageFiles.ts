import type { Component } from 'vue'

/** The file of each page. The table grows with every page, so it is no part of the first load. */
export const pageFiles = import.meta.glob<{ default: Component }>(['../pages/**/*.vue', '../subPages/**/*.vue'])
