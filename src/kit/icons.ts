/** The app's own drawings: 24 by 24, lines of one width, taking the colour of the text around them. */
export const icons = {
  back: 'M15 5l-7 7 7 7',
  go: 'M9 5l7 7-7 7',
  down: 'M5 9l7 7 7-7',
  close: 'M6 6l12 12M18 6L6 18',
  plus: 'M12 5v14M5 12h14',
  ok: 'M4 13l5 5L20 6',
  scan: 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M4 12h16',
  alert: 'M12 4l9 16H3zM12 10v4M12 17v.01',
  eye: 'M2 12c3-5 6-7 10-7s7 2 10 7c-3 5-6 7-10 7s-7-2-10-7zM12 9a3 3 0 100 6 3 3 0 000-6',
  eyeOff:
    'M4 4l16 16M9.500 5.300C14.500 4 19 6.500 22 12a17 17 0 01-3 3.800M6 7.300C4.500 8.500 3.200 10 2 12c3 5 6 7 10 7 1.500 0 2.900-.300 4.200-1',
  shield: 'M12 2l8 3v6c0 5-3 9-8 11-5-2-8-6-8-11V5zM8.500 12l2.500 2.500 4.500-5',
  search: 'M11 4a7 7 0 100 14 7 7 0 000-14M16 16l5 5',
  camera: 'M3 8h4l2-3h6l2 3h4v12H3zM12 10a3.500 3.500 0 100 7 3.500 3.500 0 000-7',
  pen: 'M4 20l1-5L16 4l4 4L9 19zM13 7l4 4',
  file: 'M6 3h8l4 4v14H6zM14 3v4h4M9 13h6M9 17h6',
  picture: 'M4 5h16v14H4zM4 16l5-5 4 4 2-2 5 4M15.500 9v.01',
  light: 'M8 3h8v4l-2 4v10h-4V11L8 7zM8 7h8M12 14v2',
  retry: 'M20 12a8 8 0 11-2.500-5.800M20 3v4.500h-4.500',
  home: 'M4 11l8-7 8 7v9h-5v-6H9v6H4z',
  person: 'M12 4a4 4 0 100 8 4 4 0 000-8M4 21c1-5 4-7 8-7s7 2 8 7',
  bell: 'M6 17V11a6 6 0 0112 0v6l2 2H4zM10 21h4',
  empty: 'M3 13l3-8h12l3 8v6H3zM3 13h5l1.500 3h5L16 13h5',
} as const

/**
 * Taken from the keys of `icons`, so a new drawing is a valid name at once, and renaming or
 * removing one turns its remaining uses into type errors.
 */
export type IconName = keyof typeof icons
