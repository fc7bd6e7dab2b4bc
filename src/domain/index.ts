export * from "./events";
export * from "./generation";
