/*
 * Checks the rules for outside HTML along the two ways a text can take: cleanHtml for text that is
 * shown, and a round trip through the editor's extensions for text that is edited. The same greedy
 * player goes through both, so the two ways can't drift apart unnoticed. The last table checks
 * which markup counts as loading something from another site.
 */
import { generateHTML, generateJSON } from "@tiptap/react";
import { expect, test } from "vitest";
import { editorExtensions } from "../rich-text/extensions";
import { cleanHtml } from "./clean-html";
import { hasOutsidePictures, ownPicturesAt } from "./outside-pictures";

// The comparison is exact, so attribute order and spelling count too: the kept style comes back as
// "color: red;" with a semicolon because it is written anew.
test.each([
  ['<img src="/a.png" onerror="steal()">', '<img src="/a.png">'],
  ['<p class="tw:fixed" id="app" style="position: fixed; color: red">Hi</p>', '<p style="color: red;">Hi</p>'],
  ['<a href="javascript:steal()">Hi</a>', '<a target="_blank" rel="noopener noreferrer">Hi</a>'],
  ['<p>Hi<input type="password"></p>', "<p>Hi</p>"],
  ['<p><iframe src="/login"></iframe></p>', "<p></p>"],
  [
    '<iframe src="https://elsewhere.example/trap"></iframe>',
    '<a href="https://elsewhere.example/trap" target="_blank" rel="noopener noreferrer">https://elsewhere.example/trap</a>',
  ],
])("%s is cleaned", (html, cleaned) => {
  expect(cleanHtml(html)).toBe(cleaned);
});

/**
 * Reads the HTML into the editor's document and writes it out again; what the extensions have no
 * place for gets lost on the way.
 */
const edit = (html: string) => generateHTML(generateJSON(html, editorExtensions("")), editorExtensions(""));

test.each([
  ["shown", cleanHtml],
  ["edited", edit],
])("a player that is %s keeps its address and a modest size, and nothing else", (_, pass) => {
  // The width stands only in the style and the height is over the limit: 580px becomes 580, and
  // 9000 is cut to 1200.
  const greedy = 'style="position: fixed; width: 580px" height="9000" allow="camera" sandbox="allow-top-navigation"';
  const kept = pass(`<p><iframe src="https://player.vimeo.com/1" ${greedy}></iframe></p>`);
  expect(kept).toMatch(/<iframe src="https:..player.vimeo.com.1" width="580" height="1200" sandbox="allow-scripts/);
  expect(kept).not.toMatch(/style|camera|top-navigation/);
});

test("another site's frame stays in a text that is edited", () => {
  expect(edit('<p><iframe src="https://elsewhere.example/map"></iframe></p>')).toContain(
    '<iframe src="https://elsewhere.example/map"',
  );
});

// Runs as the file loads, before the tests. Only the origin is kept, so "/files" falls away and
// /poster.png on the same host counts as own.
ownPicturesAt(["https://cdn.example/files"]);
test.each([
  ['<img alt="" src=https://elsewhere.example/a.png?ann>', true],
  ['<td style="background: url(&quot;//elsewhere.example/a.png&quot;)">', true],
  ['<link rel="stylesheet" href="https://elsewhere.example/open.css?ann">', true],
  ['<style>@import "https://elsewhere.example/open.css?ann";</style>', true],
  ['<img src="https://cdn.example/poster.png"><img src="/logo.png"><a href="https://elsewhere.example">', false],
])("%s has other sites' pictures: %s", (html, has) => expect(hasOutsidePictures(html)).toBe(has));
