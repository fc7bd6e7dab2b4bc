import { type RepositoryContext, withTransaction } from "../context";
import { ensureOwnerId } from "./ownerId";

// Each copy in a folder is numbered. The last number lies in the database, so that a notebook that was brought back
// from a backup doesn't know the copies that it has written since. It goes on with the same numbers, so each copy also
// has a random mark.

interface Known {
  last: number;
  /** The copy that lay in the folder that was chosen last. */
  taken: readonly string[];
  /** Of the latest copies, the last one at the end. Earlier ones are known by their numbers alone. */
  marks?: readonly string[];
}

/** A cloud may still bring a lost device's copies after so many saves. */
const MAX_MARKS = 100;

/**
 * Answers the id for the next copy in the place of those that were `found`, or null if one of them is neither this
 * notebook's nor in a folder that the person has just `chosen`. The number is on the disk before anything bears it, so
 * the notebook knows its copy wherever a save is cut off.
 */
export function claimCopy(
  ctx: RepositoryContext,
  found: readonly string[],
  chosen: boolean,
): Promise<string | null> {
  return withTransaction(ctx, async (ctx) => {
    const { driver } = ctx;
    const ownerId = await ensureOwnerId(ctx);
    const row = await driver.getFirstAsync<{ value: string }>(
      "SELECT value FROM local_state WHERE key = 'copies'",
    );
    const { last, taken, marks = [] }: Known = row ? JSON.parse(row.value) : { last: 0, taken: [] };
    const newestTaken = taken.map((id) => id.split(" "));
    /** Also an earlier copy than one that was taken: a cloud may bring the parts of a folder in any order. */
    function isKnown(id: string): boolean {
      const [owner, number, mark] = id.split(" ");
      const age = last - Number(number);
      const isOwn = owner === ownerId && age >= 0 && [undefined, mark].includes(marks.at(-1 - age));
      return (
        isOwn || newestTaken.some((newest) => newest[0] === owner && Number(number) <= Number(newest[1]))
      );
    }
    if (!chosen && !found.every(isKnown)) return null;
    const mark = ctx.ids.create().slice(-12);
    const known: Known = {
      last: last + 1,
      taken: chosen ? found : taken,
      marks: [...marks, mark].slice(-MAX_MARKS),
    };
    await driver.runAsync("INSERT OR REPLACE INTO local_state (key, value) VALUES ('copies', ?)", [
      JSON.stringify(known),
    ]);
    return `${ownerId} ${known.last} ${mark}`;
  });
}
