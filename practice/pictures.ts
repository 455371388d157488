const svg = (shapes: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="450">${shapes}</svg>`

const text = (x: number, y: number, size: number, fill: string, words: string) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" text-anchor="middle" font-family="sans-serif">${words}</text>`

const shopFront = svg(
  '<rect width="600" height="450" fill="#cfe3f2"/><rect y="370" width="600" height="80" fill="#9aa3a9"/>' +
    '<rect x="50" y="110" width="500" height="270" fill="#f3efe8"/><rect x="40" y="80" width="520" height="76" fill="#d8342b"/>' +
    text(300, 132, 40, '#fff', '汽车电瓶 · 维修保养') +
    '<rect x="80" y="190" width="270" height="190" fill="#5d6d78"/><path d="M80 222h270M80 254h270M80 286h270M80 318h270M80 350h270" stroke="#4b5963" stroke-width="3"/>' +
    '<rect x="385" y="190" width="130" height="190" fill="#b9d6e6" stroke="#6b7a84" stroke-width="8"/>',
)

const licence = svg(
  '<rect width="600" height="450" fill="#e9e2d0"/><rect x="30" y="30" width="540" height="390" fill="#fffdf6" stroke="#b8933c" stroke-width="6"/>' +
    '<circle cx="300" cy="84" r="26" fill="#d8342b"/>' +
    text(300, 160, 44, '#333', '营业执照') +
    text(300, 190, 16, '#777', '（样例，仅供练习）') +
    '<path d="M90 232h420M90 268h420M90 304h420M90 340h260" stroke="#c9c2b2" stroke-width="8"/>' +
    '<circle cx="450" cy="360" r="44" fill="none" stroke="#d8342b" stroke-width="5"/>',
)

const signature = svg(
  '<rect width="600" height="450" fill="#fff"/><path d="M120 250c40-90 70-110 80-60s-50 120-20 110 70-130 100-120-30 100 10 90 60-100 90-90 0 80 30 70 40-50 70-60" fill="none" stroke="#222" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/>',
)

const battery = (colour: string, words: string) =>
  svg(
    '<rect width="600" height="450" fill="#fff"/><path d="M160 96h56v40h-56zM384 96h56v40h-56z" fill="#9aa3a9"/>' +
      `<rect x="110" y="130" width="380" height="230" rx="16" fill="#2b2f33"/><rect x="130" y="190" width="340" height="140" rx="8" fill="${colour}"/>` +
      text(300, 278, 48, '#fff', words),
  )

/** Pictures that the sample records name, by server and id. */
export const samplePictures: Record<string, string> = {
  'order 9001': shopFront,
  'order 9002': licence,
  'order 9003': signature,
  'order 9141': battery('#d8342b', 'AGM80-L4'),
  'order 9142': battery('#5d6d78', '12V 80Ah'),
  'battery 9002': licence,
}
