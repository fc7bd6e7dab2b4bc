// Written into the code by the build: see tools/appConfig.ts.

/** True under `npm run dev`, in tests and in the benchmarks' build. What it guards is left out of a release. */
declare const __DEVELOPMENT_BUILD__: boolean;
/** The beginning of the day on which the build was made, in milliseconds since the epoch. */
declare const __BUILD_DAY__: number;
/** The addresses of the screens, with parameters in brackets. */
declare const __SCREEN_PATHS__: string[];
