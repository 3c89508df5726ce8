/*
 * Compares the table of page files with the list of addresses in both directions, so neither can
 * gain an entry alone.
 */
import { expect, test } from 'vitest'
import { allPages } from '@/host/pages'
import { pageFiles } from './pageFiles'

/**
 * '../pages/home/more.vue' becomes '/pages/home/more'.
 */
const filed = Object.keys(pageFiles).map((file) => file.slice('..'.length, -'.vue'.length))

test('every address has a file', () => {
  expect(allPages().filter((address) => !filed.includes(address))).toEqual([])
})

test('every file among the pages has an address', () => {
  expect(filed.filter((address) => !allPages().includes(address))).toEqual([])
})
