/*
 * Posts documents to the render route and looks for expected or forbidden text in the HTML, then
 * checks which designs refuse deletion. The documents are partly built with createBlock and partly
 * written by hand, so that they can hold values the editor's types would not allow.
 */
import { expect, it } from "vitest";
import { createBlock } from "../../../src/messaging/design-document.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { documentOf } from "./designs.ts";
import { fillHtml } from "./render.ts";

const PATH = "brands/10/messaging";

it("renders content in the brand's design, with the event's details", async () => {
  const content = documentOf([
    createBlock("heading", { heading: "Hi {first_name} {unknown}" }),
    createBlock("event_card"),
  ]);
  const api = signIn(USERS.owner);
  // Design 1 is the seeded house style, whose footer supplies "Lantern Lane". The route fills in a
  // sample first name, while the token that names no field has to come through unchanged.
  const { html } = (await api.post(`${PATH}/render`, { content, design_id: "1", event_id: 101 })).data;
  for (const part of [
    "Hi Sam {unknown}",
    api.world.events.find("101")!.displayName,
    "background:#b4451f",
    "Lantern Lane",
  ])
    expect(html).toContain(part);
  expect((await api.post(`${PATH}/render`, { content, event_id: 105 })).status).toBe(422);
});

it("lets nothing of a document or a recipient's name run", async () => {
  // Closes an attribute and its tag before it opens a script, so a single place that inserts it
  // unescaped shows up as a tag in the output.
  const attack = '"><script>run()</script>';
  const blocks = [
    {
      type: "text",
      data: { html: '<p onclick="run()">Kept<script>run()</script><a href="javascript:run()">too</a></p>' },
    },
    { type: "heading", data: { text: attack, level: attack, align: attack, color: attack, paddingTop: attack } },
    { type: "button", data: { text: attack, href: "javascript:run()", borderRadius: attack } },
    { type: "image", data: { src: `https://a.example/${attack}`, alt: attack, href: "data:text/html,x" } },
    { type: "social", data: { links: [{ platform: attack, url: "https://a.example" }] } },
  ];
  const document = { blocks, settings: { fontFamily: 'a" onload', backgroundColor: attack } };
  const { html } = (await signIn(USERS.owner).post(`${PATH}/render`, { document, preheader: attack })).data;
  expect(html).toContain("Kept");
  expect(html).not.toMatch(/<script|onclick|javascript:|data:|" onload/);
  // Merge values enter after the HTML has been drawn, so their escaping needs a check of its own.
  expect(fillHtml("{first_name}", { first_name: attack })).not.toMatch(/[<>"]/);
});

it("keeps the default design, and ready-made ones", async () => {
  const api = signIn(USERS.owner);
  await api.post(`${PATH}/designs/1/default`, { version: 1 });
  // The brand's own design is found but refused as the default, whereas a ready-made one isn't
  // found as something the brand could delete.
  expect((await api.delete(`${PATH}/designs/1`)).status).toBe(422);
  expect((await api.delete(`${PATH}/designs/starter-night`)).status).toBe(404);
});
