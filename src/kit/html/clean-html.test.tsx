import { generateHTML, generateJSON } from "@tiptap/react";
import { expect, test } from "vitest";
import { editorExtensions } from "../rich-text/extensions";
import { cleanHtml } from "./clean-html";

test.each([
  ['<img src="/a.png" onerror="steal()">', '<img src="/a.png">'],
  ['<p class="tw:fixed" id="app" style="position: fixed; color: red">Hi</p>', '<p style="color: red;">Hi</p>'],
  ['<a href="javascript:steal()">Hi</a>', '<a target="_blank" rel="noopener noreferrer">Hi</a>'],
  ['<p>Hi<input type="password"></p>', "<p>Hi</p>"],
  ['<p><iframe src="/login"></iframe></p>', "<p></p>"],
])("%s is cleaned", (html, cleaned) => {
  expect(cleanHtml(html)).toBe(cleaned);
});

const edit = (html: string) => generateHTML(generateJSON(html, editorExtensions("")), editorExtensions(""));

test.each([
  ["shown", cleanHtml],
  ["edited", edit],
])("a player that is %s keeps its address and a modest size, and nothing else", (_, pass) => {
  const greedy = 'style="position: fixed; width: 580px" height="9000" allow="camera" sandbox="allow-top-navigation"';
  const kept = pass(`<p><iframe src="https://video.example/1" ${greedy}></iframe></p>`);
  expect(kept).toMatch(/<iframe src="https:..video.example.1" width="580" height="1200" sandbox="allow-scripts/);
  expect(kept).not.toMatch(/style|camera|top-navigation/);
});
