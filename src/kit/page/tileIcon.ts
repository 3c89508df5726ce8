/** The family of tiles: a white drawing, 24 by 24 and of one line width, on a colour that says what kind of thing it is. */
const colours = {
  /** everyday work */
  act: '#0a6cf0',
  /** something to find or to mend */
  alert: '#d9531e',
  /** dangerous work */
  danger: '#d3302f',
  /** locked or isolated */
  lock: '#a85800',
  /** checks */
  check: '#0b8062',
  /** messages and learning */
  learn: '#6a58d6',
  /** books and figures */
  calm: '#4a6076',
}

/**
 * Each entry pairs a key of `colours` with the data of one SVG path, in coordinates of a 24 by 24
 * field. The lines are stroked and never filled, so a shape is closed only where its data says so
 * with `z` or runs back to its start. A dot is a line of almost no length: `report` ends in `M12
 * 17v.01`, which the round line caps in `tileIcon` turn into a visible point. `satisfies` has the
 * compiler check every colour key and still keeps the names of the entries, which a plain
 * `Record<string, …>` annotation would widen to any string.
 */
const drawings = {
  todo: ['act', 'M4 6l1.5 1.5L8 5M4 13l1.5 1.5L8 12M4 20l1.5 1.5L8 19M12 6h8M12 13h8M12 20h8'],
  flow: ['act', 'M5 4h6v5H5zM13 15h6v5h-6zM8 9v8.5h5M15 15V6.500h-4'],
  plan: ['act', 'M4 5h16v16H4zM4 10h16M8 3v4M16 3v4M8 14h3'],
  form: ['act', 'M6 3h9l4 4v14H6zM14 3v5h5M9 12h7M9 16h5'],
  draft: ['calm', 'M12 20h9M4 20l1-4L16 5l3 3L8 19z'],
  report: ['alert', 'M12 4l9 16H3zM12 10v4M12 17v.01'],
  search: [
    'alert',
    'M10.500 4a6.500 6.500 0 100 13 6.500 6.500 0 000-13M15.500 15.500L21 21M10.500 7.500v3.500M10.500 13.500v.01',
  ],
  trace: ['alert', 'M6 3a3 3 0 100 6 3 3 0 000-6M18 15a3 3 0 100 6 3 3 0 000-6M9 6h6a4 4 0 010 8H9a4 4 0 000 8h6'],
  card: ['alert', 'M3 5h18v14H3zM7 10h4M7 14h7M16 8l1.500 1.500L20 7'],
  danger: ['danger', 'M12 3c1 4 6 6 6 11a6 6 0 01-12 0c0-2 1-3 2-4 0 2 1 3 2 3 1-3 0-6 2-10z'],
  height: ['danger', 'M7 3v18M17 3v18M7 7h10M7 12h10M7 17h10'],
  vessel: ['danger', 'M5 21V10a4 4 0 014-4h6a4 4 0 014 4v11zM10 6V3h4v3M12 11a3 3 0 100 6 3 3 0 000-6'],
  hook: ['danger', 'M8 3h8v5H8zM12 8v4a4.500 4.500 0 11-4.500 4.500l2 1'],
  gauge: ['danger', 'M12 3a7 7 0 100 14 7 7 0 000-14M12 10l3-3M12 17v4M3 21h18'],
  bolt: ['danger', 'M13 2L5 14h6l-1 8 9-13h-6z'],
  spade: ['danger', 'M9 3h6M12 3v9M7 12h10v4l-5 5-5-5z'],
  plate: ['danger', 'M2 10h6M2 17h6M16 10h6M16 17h6M8 7v13M16 7v13M12 3v18M10 3h4'],
  barrier: ['danger', 'M3 7h18v7H3zM6 14v7M18 14v7M6 14l5-7M13 14l5-7M6 7V4M18 7V4'],
  accident: ['danger', 'M12 3l2 5 5-2-2 5 5 3-5 1 1 5-5-3-4 4-1-5-6 0 4-4-3-5 5 1z'],
  emergency: ['danger', 'M5 20h14M7 20v-7a5 5 0 0110 0v7M12 3v2M4 6l1.500 1.500M20 6l-1.500 1.500M12 12v4'],
  drill: ['danger', 'M13 4a2 2 0 100 .01M7 21l3-6 3 2v5M10 15l1-6 4 3 4-1M11 9L7 10l-1 4'],
  lock: ['lock', 'M5 11h14v10H5zM8 11V8a4 4 0 018 0v3M12 15v2'],
  check: ['check', 'M5 4h14v17H5zM9 2h6v4H9zM8.500 13l2.500 2.500 4.500-5'],
  patrol: ['check', 'M12 21c5-5 7-8 7-11a7 7 0 00-14 0c0 3 2 6 7 11zM9 10l2 2 4-4'],
  duty: ['check', 'M12 3l8 3v5c0 5-3 8-8 10-5-2-8-5-8-10V6zM12 8v5M12 16v.01'],
  device: [
    'check',
    'M12 9a3 3 0 100 6 3 3 0 000-6M12 3v3M12 18v3M3 12h3M18 12h3M5.600 5.600l2.200 2.200M16.200 16.200l2.200 2.200M5.600 18.400l2.200-2.200M16.200 7.800l2.200-2.200',
  ],
  quality: ['check', 'M12 3a6 6 0 100 12 6 6 0 000-12M8.500 14L7 21l5-2.500L17 21l-1.500-7M9.500 9l2 2 3-3.500'],
  unlock: ['check', 'M5 11h14v10H5zM8 11V8a4 4 0 017.500-2M12 15v2'],
  done: ['check', 'M12 3a9 9 0 100 18 9 9 0 000-18M8 12l3 3 5-6'],
  stock: ['act', 'M3 8l9-5 9 5v9l-9 5-9-5zM3 8l9 5 9-5M12 13v9'],
  scan: ['act', 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M4 12h16'],
  team: ['act', 'M9 4a4 4 0 100 8 4 4 0 000-8M2 20c0-4 3-6 7-6s7 2 7 6M16 4a4 4 0 010 8M18 14c3 1 4 3 4 6'],
  past: ['calm', 'M12 3a9 9 0 100 18 9 9 0 000-18M12 7v5l3 2'],
  chart: ['calm', 'M4 4v16h16M8 16v-4M12 16V8M16 16v-6'],
  pie: ['calm', 'M12 3a9 9 0 109 9h-9zM16 3.500A9 9 0 0120.500 8H16z'],
  learn: ['learn', 'M2 9l10-5 10 5-10 5zM6 11v5c3 3 9 3 12 0v-5M22 9v6'],
  law: ['learn', 'M12 4v16M7 20h10M4 7h16M6 7l-3 7h6zM18 7l-3 7h6z'],
  notice: ['learn', 'M6 17V11a6 6 0 0112 0v6l2 2H4zM10 21h4'],
  announce: ['learn', 'M4 10v5h4l8 4V6L8 10zM19 10v5M8 15v5h3'],
  message: ['learn', 'M3 5h18v12H11l-5 4v-4H3zM8 10h8M8 13h5'],
  mail: ['learn', 'M3 5h18v14H3zM3 7l9 6 9-6'],
  sign: ['calm', 'M3 20h18M5 15c3-6 6-11 8-10s-4 9-2 10 3-4 5-4 0 3 3 3'],
  system: ['calm', 'M12 4a4 4 0 100 8 4 4 0 000-8M4 21c1-5 4-7 8-7M15 18l2 2 4-4'],
  health: [
    'calm',
    'M12 20C5 15 3 12 3 9a4.500 4.500 0 019-1 4.500 4.500 0 019 1c0 3-2 6-9 11zM7 11h3l1.500-2.500L13 13l1-2h3',
  ],
} satisfies Record<string, [keyof typeof colours, string]>

/**
 * Derived from the table, so a new drawing can be used at once, and removing or renaming one shows
 * up as a type error wherever its name was written out.
 */
export type TileIcon = keyof typeof drawings

/** The picture of a tile, as an image address that needs no request. */
export function tileIcon(name: TileIcon): string {
  // The order within the pair matters: colour key first, path second. The name is checked by the
  // compiler alone; one that is forced in at run time and not in the table makes this line throw.
  const [colour, path] = drawings[name]
  // The drawing is centred by arithmetic: 24 × 1.1667 is about 28, and 12 + 28 + 12 makes the 52
  // of the tile. A change to the scale therefore needs a new offset too. The scale also applies to
  // the stroke, so 1.8 comes out about 2.1 wide. Only a `viewBox` is given, which leaves the
  // displayed size to whoever shows the image.
  const picture =
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 52 52"><rect width="52" height="52" rx="16" fill="${colours[colour]}"/>` +
    `<path transform="translate(12 12) scale(1.1667)" fill="none" stroke="#fff" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round" d="${path}"/></svg>`
  // The encoding is needed because a bare `#` starts the fragment of an address: the picture would
  // be cut off at its first colour. `#fff` becomes `%23fff`.
  return `data:image/svg+xml,${encodeURIComponent(picture)}`
}
