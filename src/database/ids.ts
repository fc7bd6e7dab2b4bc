export interface IdGenerator {
  create(): string;
}

export const uuidIdGenerator: IdGenerator = { create: () => crypto.randomUUID() };

/**
 * Ids that follow one another, so that the rows of a large copy lie side by side in every index. Scattered
 * ones would change nearly every page of the file.
 */
export function createRunOfIds(ids: IdGenerator): IdGenerator {
  const lead = ids.create().slice(0, 24);
  let count = 0;
  return { create: () => lead + (++count).toString(16).padStart(12, "0") };
}
