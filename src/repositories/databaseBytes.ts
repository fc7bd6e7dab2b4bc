import type { RepositoryContext } from "./context";

/** The size of the database's file, with the pages that still wait in its log. */
export function createDatabaseBytes({ driver }: RepositoryContext) {
  return async (): Promise<number> => {
    const size = await driver.getFirstAsync<{ bytes: number }>(
      "SELECT page_count * page_size AS bytes FROM pragma_page_count, pragma_page_size",
    );
    return size?.bytes ?? 0;
  };
}
