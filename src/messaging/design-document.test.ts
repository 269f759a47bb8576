/*
 * Checks how designs and email contents are validated, repaired and styled. Small helpers build
 * blocks with the same functions the editor's documents use, and tables of cases compare the issue
 * codes they lead to. The later tests feed in damaged documents, incomplete brand guidelines and
 * hard-to-read colours, and pin down what is kept, replaced or defaulted.
 */
import { describe, expect, it } from "vitest";
import {
  BRAND_LOGO_MARKER,
  BRAND_STYLE,
  createBlock,
  flattenBlocks,
  readDesignDocument,
  type DesignBlock,
} from "./design-document";
import { collectDesignIssues } from "./design-issues";
import { DEFAULT_STYLE, buildBrandKit, resolveEmailStyle } from "./design-style";

const area = createBlock("content");
const footer = createBlock("footer", {}, { addressText: "1 Quay Street" });
/**
 * The second column stays empty, so a case's blocks are all found in the first.
 */
const inColumns = (...blocks: DesignBlock[]) => createBlock("columns", {}, { columns: [{ blocks }, { blocks: [] }] });
const button = (href: string) => createBlock("button", {}, { href });
const text = (html: string) => createBlock("text", {}, { html });
/**
 * Keeps only the codes, in the order they are reported; toEqual makes that order part of the
 * expectation.
 */
const codesOf = (blocks: DesignBlock[], options?: Parameters<typeof collectDesignIssues>[1]) =>
  collectDesignIssues({ blocks }, options).map(({ code }) => code);

describe("the checks", () => {
  // Each design breaks just one rule, so a second code would fail the row. The last row also shows
  // that a logo marker needs no description: the image's alt is empty, yet only the unsubscribe
  // link is missed.
  it.each<[string, DesignBlock[], string[]]>([
    ["only its message area", [area], ["empty_design"]],
    ["two message areas", [area, area, footer], ["too_many_content_blocks"]],
    ["its message area in a column", [inColumns(area), footer], ["missing_content_block"]],
    ["no address", [area, createBlock("footer")], ["missing_address"]],
    ["no way to unsubscribe", [area, createBlock("image", {}, { src: BRAND_LOGO_MARKER })], ["missing_unsubscribe"]],
  ])("of a design with %s", (_, blocks, codes) => expect(codesOf(blocks)).toEqual(codes));

  // New buttons pass because their default link is {event_url}. The script link has a leading
  // space and mixed case, which must not hide it. In the last row the columns block and its 100
  // texts make 101, one above the limit.
  it.each<[string, DesignBlock[], string[]]>([
    ["new blocks", [createBlock("button"), createBlock("ticket_cta"), createBlock("event_card")], []],
    ["a script link in a column", [inColumns(button(" JavaScript:alert(1)"))], ["link_not_allowed"]],
    ["a token that is no link", [button("{first_name}")], ["link_not_allowed"]],
    ["no link", [button("")], ["link_missing"]],
    ["a script link in a text", [text("<a href='javascript:x()'>a</a>")], ["link_not_allowed"]],
    ["a script in a text", [text("<img src=x onerror=x()>")], ["script_removed"]],
    ["no picture", [createBlock("image")], ["image_missing_source"]],
    ["no description", [createBlock("image", {}, { src: "https://a.example/b.png" })], ["image_missing_alt"]],
    ["a design's blocks", [area, footer], ["content_block_in_content", "footer_in_content"]],
    ["101 blocks", [inColumns(...Array<DesignBlock>(100).fill(text("a")))], ["too_many_blocks"]],
  ])("of content with %s", (_, blocks, codes) => expect(codesOf(blocks, "content")).toEqual(codes));

  it("ask marketing for an unsubscribe link in the design or in the content", () => {
    // A design with a message area but no footer, so nothing around the content offers to
    // unsubscribe.
    const bare = { mode: "content" as const, design: { blocks: [area] } };
    expect(codesOf([text("Hi")], bare)).toEqual(["design_missing_unsubscribe"]);
    // Without a purpose the rule applies, as the line above shows; a service email is exempt.
    expect(codesOf([text("Hi")], { ...bare, purpose: "service" })).toEqual([]);
    expect(codesOf([text('<a href="{unsubscribe_url}">Stop</a>')], bare)).toEqual([]);
    // The footer suffices because a new one has showUnsubscribe set.
    expect(codesOf([text("Hi")], { ...bare, design: { blocks: [area, footer] } })).toEqual([]);
  });
});

it("repairs a damaged document and keeps what it doesn't know", () => {
  // The outer block and the button share the id "a", one entry is null, and the last has neither
  // an id nor a known type.
  const stored = [
    { id: "a", type: "columns", data: { columns: [{ blocks: [{ id: "a", type: "button", data: { text: 4 } }] }] } },
    null,
    { type: "video", data: { url: "x" } },
  ];
  const blocks = flattenBlocks(readDesignDocument({ blocks: stored })!.blocks);
  // The columns keep "a", the button becomes "a-2" and the video gets "block-2", as two ids are
  // taken by then. The null entry is dropped.
  expect(new Set(blocks.map(({ id }) => id)).size).toBe(3);
  // The number 4 is no text and gives way to the default, the missing link is filled in, a second
  // column is added, and the unknown video keeps its data.
  expect(blocks.map(({ data }) => data)).toMatchObject([
    { columns: [{}, { blocks: [] }] },
    { text: "", href: "{event_url}" },
    { url: "x" },
  ]);
});

it("follows the brand kit where it has a value, and the defaults elsewhere", () => {
  // One colour has no name, one is no hex value, and the logo's address lacks a scheme: each takes
  // a different path below.
  const guidelines = {
    colors: [
      { hex: "#112233", name: "", role: "accent" },
      { hex: "#fafafa", name: "Paper", role: "background" },
      { hex: "red", name: "Red", role: "text" },
    ],
    typography: [{ name: "georgia", use: "other" }],
    logos: [{ kind: "primary", url: "//a.example/logo.png" }],
  };
  const { values, palette } = buildBrandKit(guidelines, "Hall");
  // A nameless colour is called by its hex value, and "red" is left out.
  expect(palette.map(({ name }) => name)).toEqual(["#112233", "Paper"]);
  // Fields that the guidelines don't fill, or fill with something unusable, take the defaults. The
  // width of 1200 is brought down to 800.
  expect(resolveEmailStyle({ ...BRAND_STYLE, contentWidth: 1200 }, values)).toMatchObject({
    linkColor: "#112233",
    backgroundColor: "#fafafa",
    contentBackgroundColor: DEFAULT_STYLE.contentBackgroundColor,
    textColor: DEFAULT_STYLE.textColor,
    headingFontFamily: expect.stringMatching(/^Georgia/),
    contentWidth: 800,
    brand: { logoUrl: null },
  });
  // The font would smuggle a second declaration into the CSS, so it has to be dropped whole.
  const damaged = { contentWidth: "abc", fontFamily: "x;background:url(y)", textColor: "red" };
  expect(resolveEmailStyle(damaged as object)).toMatchObject(DEFAULT_STYLE);
});

it.each([
  ["on the brand's dark background", { text: "#ffffff", background: "#000000" }, "#000000"],
  ["on near black where the background is light, too", { text: "#fff", background: "#fafafa" }, "#111111"],
  ["on the second background that the guidelines name", { text: "#ffffff", contentBackground: "#222222" }, "#222222"],
  ["not on a second background that is light, too", { text: "#ffffff", contentBackground: "#eeeeee" }, "#111111"],
  ["on white where it can be read", { text: "#808080", background: "#000000" }, "#ffffff"],
])("light text stands %s", (_, colours, area) => {
  const kit = { ...buildBrandKit(null, "Club").values, ...colours };
  expect(resolveEmailStyle(BRAND_STYLE, kit).contentBackgroundColor).toBe(area);
  // A colour set in the design itself wins over the kit, even where light text is hard to read on
  // it.
  const chosen = { ...BRAND_STYLE, contentBackgroundColor: "#ffffff" };
  expect(resolveEmailStyle(chosen, kit).contentBackgroundColor).toBe("#ffffff");
});

it.each([
  ["#ff69b4", "#ffffff", "#ff69b4"],
  ["#000000", "#ffffff", "#ffffff"],
  ["#ffe680", "#222222", "#ffe680"],
])("links in %s beside text in %s are %s", (primary, text, shown) => {
  // The background is black throughout. With white text the message area is black too, so the
  // black link of the second row would vanish and takes the text's colour instead.
  const kit = { ...buildBrandKit(null, "Club").values, primary, text, background: "#000000" };
  expect(resolveEmailStyle(BRAND_STYLE, kit).linkColor).toBe(shown);
});
