/** From the caller outwards, a line for each function that awaits the one before. Only V8 tells this. */
function waitingFunctions(): string[] {
  const engine = Error as { stackTraceLimit?: number };
  const { stackTraceLimit } = engine;
  engine.stackTraceLimit = Number.POSITIVE_INFINITY;
  const { stack = "" } = new Error();
  engine.stackTraceLimit = stackTraceLimit;
  return stack.split("\n");
}

const isTurn = (line: string) => line.includes(".exclusive ");

/**
 * For development and tests: waits for a turn of the `Transactor`, but fails when the one who has the turn awaits
 * this very call, which would hang for ever. The message leads to the command.
 */
export async function waitForTurnOfAnother(turn: Promise<void>): Promise<void> {
  let hasCome = false;
  void turn.then(() => {
    hasCome = true;
  });
  // A function that returns a promise is seen to await it only some steps later.
  for (let step = 0; step < 5; step++) await null;
  if (hasCome) return;
  const functions = waitingFunctions();
  const callers = functions.slice(functions.findIndex(isTurn) + 1);
  if (!callers.some(isTurn)) return turn;
  const error = new Error(
    `a transaction waits for itself: use the context that its body is handed\n${callers.join("\n")}`,
  );
  // A screen says only that something failed.
  console.error(error.message);
  throw error;
}
