// Written into the code by the build: see tools/appConfig.ts.

/** True under `npm run dev`, in tests and in the benchmarks' build. What it guards is left out of a release. */
declare const __DEVELOPMENT_BUILD__: boolean;
declare const __RELEASE_CHANNEL__: string;
declare const __RUNTIME_VERSION__: string;
/** When the build was made, in milliseconds since the epoch. */
declare const __BUILT_AT__: number;
