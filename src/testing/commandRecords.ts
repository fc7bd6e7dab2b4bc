import * as domain from "@/domain";
import { ConversationNotFoundError } from "@/repositories/errors";
import type { OrvellineDatabase } from "@/repositories/open";

type Members = Omit<OrvellineDatabase, "transaction" | "close" | "events" | "portable">;

/** What the database object and the page's client have in common. */
export type Notebook = {
  [Name in keyof Members]: Members[Name] extends { within: unknown }
    ? Omit<Members[Name], "within">
    : Members[Name];
};

/** A call as plain data, so that it can be noted outside the database and run again elsewhere. */
export interface CommandRecord {
  /** "sendMessage", "plan.toggleTag". */
  name: string;
  args: unknown[];
}

type Recorder<Member> = Member extends (...args: infer Args) => unknown
  ? (...args: Args) => CommandRecord
  : { [Name in keyof Member]: Recorder<Member[Name]> };

function recorderAt(path: string[]): unknown {
  return new Proxy(() => {}, {
    get: (_, name) => recorderAt([...path, String(name)]),
    apply: (_, __, args) => ({ name: path.join("."), args }),
  });
}

/** Has the members of a notebook, but a call only answers its own record. */
export const record = recorderAt([]) as Recorder<Notebook>;

const REFUSALS = [
  ConversationNotFoundError,
  ...Object.values<unknown>(domain).filter(
    (kind): kind is ErrorConstructor => typeof kind === "function" && kind.prototype instanceof Error,
  ),
];

export type CommandOutcome = { done: true; result: unknown } | { done: false; refusal: Error };

/** A refusal by one of the app's own error kinds is an outcome; any other failure is thrown. */
export async function runCommand(db: Notebook, { name, args }: CommandRecord): Promise<CommandOutcome> {
  const command = name.split(".").reduce<object>((member, key) => Reflect.get(member, key), db);
  try {
    return { done: true, result: await (command as (...args: unknown[]) => unknown)(...args) };
  } catch (error) {
    if (REFUSALS.some((kind) => error instanceof kind)) return { done: false, refusal: error as Error };
    throw error;
  }
}
