import type { Component } from 'vue'

/**
 * The forms that show the document of a task, by the name that ends a node's form path. Each area names its own in a
 * file `taskForms.ts`, and each loads when a task first shows it. A form gets a `TaskFormContext` as `formData`.
 */
export type TaskForms = Record<string, () => Promise<{ default: Component }>>

const areas = import.meta.glob<TaskForms>('../*/taskForms.ts', { eager: true, import: 'default' })

const forms: TaskForms = Object.assign({}, ...Object.values(areas))

/** The name of the form that a path ends in. */
export const formName = (path: string) => path.slice(path.lastIndexOf('/') + 1)

export const allTaskForms = () => Object.keys(forms)

export const taskForm = (name: string): TaskForms[string] | undefined => forms[name]
