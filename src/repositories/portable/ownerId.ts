import { type RepositoryContext, withTransaction } from "../context";

// The id by which a folder knows whose copy it holds. It lies in the database, so that it is lost with the
// notebook, and outside the snapshot, so that no second notebook ever gets it.

/** Inside the caller's transaction. */
export async function renewOwnerId({ driver }: RepositoryContext, id: string): Promise<string> {
  await driver.runAsync("INSERT OR REPLACE INTO local_state (key, value) VALUES ('owner_id', ?)", [id]);
  return id;
}

/** Made when it is first asked for. */
export function ensureOwnerId(ctx: RepositoryContext): Promise<string> {
  return withTransaction(ctx, async (ctx) => {
    const row = await ctx.driver.getFirstAsync<{ value: string }>(
      "SELECT value FROM local_state WHERE key = 'owner_id'",
    );
    return row?.value ?? renewOwnerId(ctx, ctx.ids.create());
  });
}
