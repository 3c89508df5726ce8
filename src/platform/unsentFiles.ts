/** A photo or file that has not reached the server yet, and whether it bears its mark already. */
export interface UnsentFile {
  file: File
  marked?: boolean
}

/** Files of forms that were abandoned are removed after this time. */
export const A_WEEK = 7 * 24 * 3_600_000

/** Returns undefined if the device has no room or no such store: the upload goes on, but will not survive a reload. */
function inStore<T>(use: (files: IDBObjectStore) => IDBRequest<T>): Promise<T | undefined> {
  return new Promise<T>((resolve, reject) => {
    const opening = indexedDB.open('unsent')
    opening.addEventListener('upgradeneeded', () => opening.result.createObjectStore('files'))
    opening.addEventListener('error', reject)
    opening.addEventListener('success', () => {
      try {
        const request = use(opening.result.transaction('files', 'readwrite').objectStore('files'))
        request.transaction!.addEventListener('complete', () => resolve(request.result))
        request.transaction!.addEventListener('abort', reject)
      } catch (failure) {
        reject(failure)
      } finally {
        opening.result.close()
      }
    })
  }).catch(() => undefined)
}

/** Files of open forms, kept until the server has them, so that they outlast a reload as the texts do. */
export const unsentFiles = {
  /** Ids sort by age. */
  newId: () => `${Date.now()} ${Math.random()}`,
  get: (id: string) => inStore<UnsentFile | undefined>((files) => files.get(id)),
  set: (id: string, kept: UnsentFile) =>
    void inStore((files) => {
      files.delete(IDBKeyRange.upperBound(String(Date.now() - A_WEEK)))
      return files.put(kept, id)
    }),
  remove: (id: string) => void inStore((files) => files.delete(id)),
  clear: () => void inStore((files) => files.clear()),
}
