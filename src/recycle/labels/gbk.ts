let table: Map<string, number> | undefined

/** Browsers decode GBK but don't encode it: the decoder's table, turned round. */
function turnedTable() {
  const decoder = new TextDecoder('gbk')
  const codes = new Map<string, number>()
  for (let lead = 0x81; lead <= 0xfe; lead++)
    for (let trail = 0x40; trail <= 0xfe; trail++) {
      const sign = decoder.decode(Uint8Array.of(lead, trail))
      if (sign.length === 1 && sign !== '\ufffd' && !codes.has(sign)) codes.set(sign, (lead << 8) | trail)
    }
  return codes
}

function bytesOf(sign: string) {
  if (sign <= '\x7f') return [sign.charCodeAt(0)]
  const code = (table ??= turnedTable()).get(sign)
  return code ? [code >> 8, code & 0xff] : ['?'.charCodeAt(0)]
}

/** A text in GBK; "?" stands for a character that GBK lacks. */
export const gbkBytes = (text: string) => Uint8Array.from([...text].flatMap(bytesOf))
