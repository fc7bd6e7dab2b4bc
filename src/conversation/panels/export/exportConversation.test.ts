/*
 * Runs whole exports against an in-memory repository, with the platform's share sheet and modules
 * replaced by fakes. What left the app is read from fakeShare.handed, and what the person was told
 * from the alert and banner stores. Those fakes and stores are shared by the tests, so each test
 * has to start from a reset and leave no alert open. The PDF runs and the paging are checked
 * directly, without the share step.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { closeScreenBanners, currentBanners, showBanner } from "@/design/banner/banners";
import { pdfTextRun } from "@/media/documents/pdfWriter/pdfTextRun";
import { answerAlert, currentAlert } from "@/platform/alert";
import { fakeModules } from "@/platform/fakes/modules";
import { fakeShare } from "@/platform/fakes/share";
import type { MessageWithRelation, SalvagedMessage } from "@/repositories/client";
import { en } from "@/strings/tables/en";
import { exportConversation } from "./exportConversation";
import { conversationToPdfRuns, type ExportedMessage } from "./renderings";
import { type ExportFormat, loadConversationMessages } from "./shareConversation";

// Vitest hoists these calls above the imports, so the exporter and the test get the same fake
// objects.
vi.mock("@/platform/share", () => import("@/platform/fakes/share"));
vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));

const createdAt = Date.UTC(2026, 0, 15, 12);
/**
 * Built with Intl like the export's own dates, so the expected text follows the time zone of the
 * machine.
 */
const date = new Intl.DateTimeFormat("en", { dateStyle: "medium", timeStyle: "short" }).format(createdAt);

/**
 * The first message has marks, signs that need escaping and a file; the second is blank and must
 * vanish; the third begins with a blank line before its code.
 */
const TRIP: ExportedMessage[] = [
  {
    createdAt,
    text: "Packing\nsocks and 2**10 things",
    marks: [
      { type: "heading", start: 0, end: 7 },
      { type: "bold", start: 8, end: 13 },
    ],
    assets: [{ displayName: "List.pdf" }],
  },
  { createdAt, text: " \n" },
  { createdAt, text: " \nrun()\n# kept \n", marks: [{ type: "codeblock", start: 2, end: 7 }] },
];

function repositoryOf(all: ExportedMessage[]) {
  const rows = all.map((message, index) => ({ ...message, id: String(index) }) as MessageWithRelation);
  const pageSizes: number[] = [];
  // Ids are indexes into rows, so a cursor's id is also the exclusive end of the page before it:
  // with 1200 rows the reads cover 700–1200, 200–700 and 0–200.
  const before = async (end: number, limit: number) => {
    const found = rows.slice(Math.max(0, end - limit), end);
    pageSizes.push(found.length);
    return found;
  };
  return {
    pageSizes,
    getLatestMessages: (_: string, limit: number) => before(rows.length, limit),
    getMessagesBefore: (_: string, cursor: { id: string }, limit: number) => before(Number(cursor.id), limit),
    salvageMessages: async () => all as SalvagedMessage[],
  };
}

const run = (format: ExportFormat, title = "Trip", messages = repositoryOf(TRIP)) =>
  exportConversation({ messages, conversation: { id: "c", title }, locale: "en", format }, en);

/**
 * Answers the alert as well as reading it, so that a later check doesn't meet the same one again.
 */
function takeAlert() {
  const alert = currentAlert.getSnapshot();
  if (alert) answerAlert(alert);
  return alert && [alert.title, alert.message];
}

// Some tests change the outcome or the used-up tap, which would otherwise leak into the next test.
beforeEach(() => {
  fakeModules.set("sharing", { shareFile() {} });
  Object.assign(fakeShare, { handed: [], outcome: "shared", tapUsedUp: false });
});

test.each([
  [
    "md",
    "text/markdown",
    "# Trip",
    `**${date}**`,
    "# Packing\n**socks** and 2\\*\\*10 things",
    "```\nrun()\n```\n\\# kept",
  ],
  ["txt", "text/plain", "Trip", date, "Packing\nsocks and 2**10 things", "    run()\n# kept"],
] as const)("a conversation leaves as %s", async (format, type, title, stamp, body, code) => {
  await run(format);
  const file = fakeShare.handed[0] as File;
  expect([file.name, file.type]).toEqual([`Trip.${format}`, type]);
  // Splitting at the separator gives four parts for three messages: brand, title and the two
  // messages that hold anything. The last part ends with the document's closing line break.
  expect((await file.text()).split("\n\n---\n\n")).toEqual([
    "Orvelline",
    title,
    `${stamp}\n\n${body}\n\n- List.pdf`,
    `${stamp}\n\n${code}\n`,
  ]);
  expect(takeAlert()).toBeNull();
});

test("a PDF gets a date line, the styled text and the attachments of each message", async () => {
  const struck: ExportedMessage = { createdAt, text: "old", marks: [{ type: "strike", start: 0, end: 3 }] };
  const onlyFile: ExportedMessage = { createdAt, text: "", assets: [{ displayName: "Map.jpg" }] };
  const messages = [...TRIP.slice(0, 2), struck, onlyFile];
  // The blank second message leaves no date line. The one with only a file has no text run and no
  // line break for it, just the closing one.
  expect(await conversationToPdfRuns({ messages, formatDate: () => "Today" })).toEqual([
    pdfTextRun("Today\n", { small: true }),
    pdfTextRun("Packing", { heading: 1 }),
    pdfTextRun("\n"),
    pdfTextRun("socks", { bold: true }),
    pdfTextRun(" and 2**10 things"),
    pdfTextRun("\n"),
    pdfTextRun("• List.pdf\n", { italic: true }),
    pdfTextRun("\n"),
    pdfTextRun("Today\n", { small: true }),
    pdfTextRun("old", { strike: true }),
    pdfTextRun("\n"),
    pdfTextRun("\n"),
    pdfTextRun("Today\n", { small: true }),
    pdfTextRun("• Map.jpg\n", { italic: true }),
    pdfTextRun("\n"),
  ]);
});

// A full page can't tell whether more follows, so 500 messages cost a second, empty read. With
// 50,001 the limit stops after 100 pages and the oldest message, id 0, is left out.
test.each([
  [1200, [500, 500, 200], "0"],
  [500, [500, 0], "0"],
  [50_001, Array(100).fill(500), "1"],
])("%i messages are read in pages, oldest first", async (count, pageSizes, firstId) => {
  const repository = repositoryOf(Array(count).fill({ createdAt }));
  const loaded = await loadConversationMessages(repository, "c");
  expect(repository.pageSizes).toEqual(pageSizes);
  expect([loaded[0]?.id, loaded.at(-1)?.id]).toEqual([firstId, String(count - 1)]);
});

test("every failure is reported, and only a missing writer asks for an update", async () => {
  await run("pdf");
  expect(takeAlert()).toEqual([en.exportPdf, en.exportPdfLater]);
  // This error doesn't count as damage, so it is not salvaged but ends in the general alert, which
  // has no message.
  await run("md", "Trip", { ...repositoryOf([]), getLatestMessages: () => Promise.reject(new Error()) });
  expect(takeAlert()).toEqual([en.shareFailed, undefined]);
  fakeShare.outcome = "failed";
  await run("txt");
  expect(takeAlert()).toEqual([en.shareFailed, undefined]);
});

test("of a damaged notebook what can still be read is exported", async () => {
  // The text matters: it is what makes the error count as damage and leads to salvageMessages.
  const damage = new Error("SQLITE_CORRUPT: sqlite3 result code 11");
  await run("txt", "Trip", { ...repositoryOf(TRIP), getLatestMessages: () => Promise.reject(damage) });
  expect(takeAlert()).toBeNull();
  expect(fakeShare.handed).toMatchObject([{ name: "Trip.txt" }]);
});

test("an export that has used up its tap waits for another below an undo, also on the next screen", async () => {
  fakeShare.tapUsedUp = true;
  showBanner({ topic: "trash", text: "Deleted", lifetimeMs: 0 });
  // Not awaited yet, because the export can't finish before the banner is pressed further down.
  const done = run("md", "  ");
  await vi.waitUntil(() => currentBanners.getSnapshot().length === 2, 30_000);
  expect(currentBanners.getSnapshot().at(-1)?.banner.text).toBe("Deleted");
  closeScreenBanners();
  // Leaving the screen removes the undo banner only; the export's stays, and nothing has been
  // handed over.
  expect([currentBanners.getSnapshot().length, fakeShare.handed]).toEqual([1, []]);
  // This press is the fresh tap that the export waits for.
  currentBanners.getSnapshot()[0]?.banner.undo?.onPress();
  await done;
  expect(fakeShare.handed).toMatchObject([{ name: "Untitled.md" }]);
  expect(currentBanners.getSnapshot()).toEqual([]);
});
