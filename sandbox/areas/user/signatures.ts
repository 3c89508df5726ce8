/*
 * Keeps uploaded signatures: the temporary one is merely stored and answered with its path, while
 * the other also becomes the user's own, which the last two addresses look up.
 */
import { onPublic, on } from '../../core/answers'
import { keepFile } from '../../core/files'
import { keepSignature, signatureOf } from '../../core/signatures'

onPublic('POST /sa/signatureRecord/uploadSignatureTemp', ({ file }) => keepFile(file))

on('POST /sa/signatureRecord/uploadSignature', async ({ file, user }) => {
  const path = await keepFile(file)
  keepSignature(user.id, path)
  return path
})

on('GET /sa/signatureRecord/getLastSignatureUrl', ({ user }) => signatureOf(user.id) ?? '无上次签名')
on('GET /sa/signatureRecord/getCurrentUserSignature', ({ user }) => !!signatureOf(user.id))
