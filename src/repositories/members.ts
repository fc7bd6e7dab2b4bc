import type { RepositoryContext } from "./context";

/** The repositories and commands of the database object, all on one context. */
export function createMembers(_ctx: RepositoryContext) {
  return {};
}
