export * from "./clock";
export * from "./driver";
export * from "./ids";
export * from "./transactor";
