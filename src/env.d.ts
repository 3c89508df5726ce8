/** The version in package.json, put in by the build. */
declare const __VERSION__: string

/** Turns mouse events into touches, for a browser without a touch screen. */
declare module '@vant/touch-emulator'
