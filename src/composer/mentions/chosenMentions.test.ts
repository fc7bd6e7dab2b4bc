/*
 * Checks where chosen mentions are found in a text that may also hold stored mentions and names
 * that begin alike. Choices are made directly, or carried through text changes with `afterChange`
 * and `withMention`, then located and compared as short strings.
 */
import { expect, it } from "vitest";
import { afterChange, locateMentions, withMention } from "./chosenMentions";

const choose = (label: string) => ({ label, targetMessageId: label });
const found = (...[text, chosen, stored]: Parameters<typeof locateMentions>) =>
  [...locateMentions(text, chosen, stored)].map(([{ label }, { start, end }]) => `${label} ${start}-${end}`);

const stored = [{ start: 0, label: "Sea" }];
it.each([
  ["in the order chosen", "@Sea and @Sun", ["Sea", "Sun"], [], ["Sea 0-4", "Sun 9-13"]],
  ["without those that were deleted", "and @Sun", ["Sea", "Sun"], [], ["Sun 4-8"]],
  ["twice", "@Sea @Sea", ["Sea", "Sea"], [], ["Sea 0-4", "Sea 5-9"]],
  ["beside a stored one of the same words", "@Sea @Sea", ["Sea"], stored, ["Sea 5-9"]],
  ["in the place of a stored one of fewer words", "@Seaside", ["Seaside"], stored, ["Seaside 0-8"]],
  ["but not in that of a stored longer one", "@Sea @Se", ["Se"], stored, ["Se 5-8"]],
  ["nor of one chosen later", "@Seaside", ["Sea", "Seaside"], [], ["Seaside 0-8"]],
])("finds mentions %s", (_, text, labels, stored, expected) => {
  expect(found(text, labels.map(choose), stored)).toEqual(expected);
});

it.each([
  ["the stored one was taken out", "", ["@Sea "], "@Sea", ["Sea 0-4"]],
  ["that still stands", "@Sea ", ["@Sea @Sea "], "@Sea @Sea", ["Sea 5-9"]],
  ["the choice was taken out again", "@Sea ", ["@Sea @Sea ", "@Sea "], "@Sea", []],
  ["the choice was undone", "", ["@Sea ", "@", "", "@Sea"], "@Sea", []],
])("a choice of the same name as a stored mention, where %s", (_, textBefore, changes, text, expected) => {
  const chosen = changes.reduce(afterChange, { ...choose("Sea"), textBefore });
  expect(found(text, [chosen], stored)).toEqual(expected);
});

it.each([
  ["@Week 12 @Week 13 ", ["Week 12 0-8", "Week 13 9-17"]],
  ["@Week 12 @Week 1 ", ["Week 12 0-8", "Week 1 9-16"]],
])(
  "a mention that was taken out leaves its place to the next, and returns with its words: %s",
  (text, expected) => {
    const chosen = withMention(["Week 12", "Week 1"].map(choose), choose("Week 13"), "@Week 12 ");
    expect(found(text, chosen)).toEqual(expected);
  },
);
