/*
 * Drives one finish() call through two rounds: work that fails during the first wait is started
 * again in the second, whose failure is the one thrown.
 */
import { expect, test, vi } from 'vitest'
import { createPending } from './pending'

test('a photo that is added and fails while another is waited for is tried again, and missed if that fails too', async () => {
  const pending = createPending()
  let arrive!: () => void
  pending.add(new Promise<void>((done) => (arrive = done)))
  const finished = pending.finish()
  const retry = vi.fn<() => void>(() => pending.add(Promise.reject(new Error('上传失败'))))
  pending.add(Promise.reject(new Error('没有信号')), retry)
  // Lets the rejection handler put `retry` among the failed while the first round still waits on
  // `arrive`.
  await new Promise(setImmediate)
  arrive()
  await expect(finished).rejects.toThrow('上传失败')
  expect(retry).toHaveBeenCalledTimes(1)
})
