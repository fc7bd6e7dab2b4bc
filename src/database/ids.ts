export interface IdGenerator {
  create(): string;
}

export const uuidIdGenerator: IdGenerator = { create: () => crypto.randomUUID() };
