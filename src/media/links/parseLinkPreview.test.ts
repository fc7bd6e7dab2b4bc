import { expect, it } from "vitest";
import { hasPublicHost } from "@/domain";
import { parseLinkPreview } from "./parseLinkPreview";
import { resolveUrl } from "./resolveUrl";

const PAGE = "https://www.site.org/blog/post?x=1";
const meta = (key: string, content: string) => `<meta property="${key}" content="${content}">`;
const icon = (href: string, rest = "", rel = "icon") => `<link rel="${rel}" href="${href}" ${rest}>`;

it("tells private hosts by their spelling", () => {
  const hosts = [
    "localhost:80",
    "a.LOCAL",
    "me@010.1.2.3",
    "192.168.0.10",
    "169.254.1.1",
    "[::1]",
    "172.31.0.1",
  ];
  const others = ["172.32.0.1", "11.0.0.1", "notlocalhost"];
  expect([...hosts, ...others].filter((host) => hasPublicHost(`http://${host}/`))).toEqual(others);
});

it.each([
  ["img/a.png", "https://www.site.org/blog/img/a.png"],
  ["../../a.png?b=../c&d", "https://www.site.org/a.png?b=../c&d"],
  ["/a/b/..", "https://www.site.org/a/"],
  ["//cdn.org/./a.png", "https://cdn.org/a.png"],
  ["HTTP://cdn.org", "HTTP://cdn.org"],
  ["data:image/png,a", null],
  [" ", null],
])("resolves %j", (reference, address) => expect(resolveUrl(reference, PAGE)).toBe(address));

it.each<[string, string, object | null]>([
  [
    "a blank title gives way",
    `${meta("og:title", " ")}<TITLE id=a> A &amp;\n B </title>`,
    { title: "A & B", site: "site.org" },
  ],
  [
    "the first tag of a key wins",
    `<META content='One' NAME=og:title content=x>${meta("og:title", "Two")}`,
    { title: "One" },
  ],
  ["an empty property hides the name", '<meta property="" name="description" content="a">', null],
  ["texts are cut", meta("description", "a".repeat(500)), { description: "a".repeat(400) }],
  [
    "characters are read as a browser reads them",
    `<title>Sea &raquo; it&#146;s &#x1F600; &constructor;</title>${meta("description", "1 > 0 &bull; &middot;")}`,
    { title: "Sea » it’s 😀 &constructor;", description: "1 > 0 • ·" },
  ],
  ["only the head counts", `<head>${meta("og:site_name", "Site")}</HEAD><title>a</title>`, null],
  [
    "unusable pictures pass their turn",
    `<base href="/b/">${meta("og:image", "//10.0.0.1/a")}${meta("og:image:url", "data:a")}${meta("twitter:image", "c?d&amp;e")}`,
    { image: "https://www.site.org/b/c?d&e" },
  ],
  [
    "a touch icon counts as large",
    icon("/a", "sizes=32x32") +
      icon("/b", 'sizes="16x16 512 X 128"') +
      icon("/c.ico", "", "apple-touch-icon"),
    { image: "https://www.site.org/c.ico", icon: true },
  ],
  [
    "an SVG is the last choice",
    icon("/a.svg", "sizes=any") + icon("/b") + icon("/c"),
    { image: "https://www.site.org/b" },
  ],
  ["small icons are none", icon("/a.ico?v=1") + icon("/b", "sizes=63x63"), null],
  [
    "a tag that never ends hides nothing before it",
    `<title>a</title>${"<meta ".repeat(50_000)}`,
    { title: "a" },
  ],
])("%s", (_, head, expected) => {
  expect(parseLinkPreview(head, PAGE)).toEqual(expected && expect.objectContaining(expected));
});

it("finds the picture where a short link led, and keeps the link", () => {
  expect(parseLinkPreview(meta("og:image", "a.png"), "https://sho.rt/1", PAGE)).toStrictEqual({
    url: "https://sho.rt/1",
    title: null,
    description: null,
    image: "https://www.site.org/blog/a.png",
    site: "sho.rt",
  });
});
