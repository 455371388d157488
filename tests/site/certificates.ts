import { execFileSync } from 'node:child_process'
import { join } from 'node:path'

export interface Certificate {
  cert: string
  key: string
}

/** Writes a certificate and its key; without an issuer it signs itself and can serve as an authority. */
export function makeCertificate(folder: string, file: string, host: string, issuer?: Certificate): Certificate {
  const cert = join(folder, `${file}.crt`)
  const key = join(folder, `${file}.key`)
  execFileSync(
    'openssl',
    [
      ...'req -x509 -days 1 -nodes -newkey ec -pkeyopt ec_paramgen_curve:P-256'.split(' '),
      ...['-subj', `/CN=${file}`, '-addext', `subjectAltName=DNS:${host}`, '-out', cert, '-keyout', key],
      ...(issuer ? ['-CA', issuer.cert, '-CAkey', issuer.key] : []),
    ],
    { stdio: 'pipe' },
  )
  return { cert, key }
}
