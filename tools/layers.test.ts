/*
 * Provokes each refusal of importAdvice and knows it by a few words of its text.
 */
import { expect, it } from "vitest";
import { importAdvice } from "./layers.ts";

it.each([
  ["domain/rule.ts", "@/home/list", "down into src/domain/"],
  ["domain/rule.ts", "../home/list", "as @/folder"],
  ["repositories/send.ts", "@/lib/useStore", "without React"],
  ["design/Button.tsx", "@/repositories/client", "down into src/design/"],
  ["home/list.ts", "@/repositories/open", "@/repositories/client"],
  ["home/list.ts", "@/domain/marks", "one entry"],
  ["home/list.test.ts", "@/labs/design/sampleCells", "src/testing/"],
  ["calendar/Month.tsx", "react", "tools/layers.ts"],
])("refuses in %s an import of %s", (file, source, advice) => {
  // An import that is let through gives null, on which toContain fails as well.
  expect(importAdvice(file, source)).toContain(advice);
});
