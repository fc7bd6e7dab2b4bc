/**
 * A film that is cut by copying begins with a key frame, and a list in the file hides all before the cut. Firefox
 * ignores that list, and plays what was cut away.
 */
export const playsHiddenFrames = (): boolean => navigator.userAgent.includes("Firefox/");

/** Whether a cut leaves in sight what comes before its start, because this browser can't encode the film anew either. */
export const cutsLateOnly = (): boolean => playsHiddenFrames() && typeof VideoEncoder !== "function";
