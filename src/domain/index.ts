export * from "./diagnostics";
export * from "./events";
export * from "./generation";
