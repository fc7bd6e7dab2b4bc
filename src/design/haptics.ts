import { playHaptic } from "@/platform/input/haptics";

// A cue never fails and never delays its caller.

export const feelTap = () => playHaptic("tap");
export const feelSelection = () => playHaptic("selection");
export const feelPress = () => playHaptic("press");
export const feelSend = () => playHaptic("send");
export const feelSuccess = () => playHaptic("success");
export const feelWarning = () => playHaptic("warning");
export const feelError = () => playHaptic("error");
