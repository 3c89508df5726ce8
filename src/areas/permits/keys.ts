const renamed = (record: object, name: (key: string) => string) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [name(key), value]))

/** A record by its columns, as the engine keeps it. */
export const convertKeysToUnderscore = (record: object) =>
  renamed(record, (key) => key.replace(/[A-Z]/g, '_$&').toLowerCase())

/** The record of a task by its fields again. */
export const convertKeysToCamelCase = <T>(columns: object) =>
  renamed(columns, (key) => key.toLowerCase().replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase())) as T
