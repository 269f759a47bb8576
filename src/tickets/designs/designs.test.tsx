/*
 * Tests ticket designs at two levels. Normalizing, problem finding and font options are called
 * directly with small inputs. The screens are driven as a user would against a local API, whose
 * requests are read through `sent` and whose stored designs are read, and once changed, through
 * `world`.
 */
import { screen, within } from "@testing-library/react";
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { designs } from "../../../local-api/tickets/designs/designs.ts";
import { normalizeTicketDesignDocument } from "./design-document";
import { designProblems } from "./design-problems";
import { fontOptions } from "./panels/font-options";

test("a stored document loses what isn't known, and gains what it lacks", () => {
  const { version, settings, blocks, layers } = normalizeTicketDesignDocument({
    version: 7,
    settings: { pageSize: "LETTER", textColor: null },
    blocks: [{ type: "video" }, null, { type: "sponsors", data: { perRow: "many" } }, { type: "sponsors", id: "own" }],
    layers: [{ x: 3, src: 5 }, "logo"],
  });
  expect([version, settings.pageSize, settings.textColor]).toEqual([1, "LETTER", "#14131f"]);
  // Of the four blocks the unknown type and the null are gone. The first sponsors block lacked an
  // id and got one, and its unusable `perRow` went back to 4.
  expect(blocks).toMatchObject([{ id: expect.stringMatching(/^sponsors-/), data: { perRow: 4 } }, { id: "own" }]);
  // Guards the clone in `overlaid`: shared defaults would let a change to one block show up in the
  // other.
  expect(blocks[0]!.data).not.toBe(blocks[1]!.data);
  expect(layers).toMatchObject([{ x: 3, src: "", opacity: 100 }]);
});

// The sponsors row has two problems because its logo has no `src`, which counts as a missing image
// besides the bad link.
test.each([
  ["image", { src: "http://pictures.example/a.png" }, []],
  ["image", { src: "https:///a.png" }, ["badAddress"]],
  ["sponsors", { source: "custom", logos: [{ linkUrl: "javascript:alert(1)" }] }, ["badAddress", "missingImage"]],
  ["text", { html: "<p>&nbsp;</p>" }, ["emptyText"]],
  ["heading", { text: "Hello", color: "#eee" }, ["lowContrast"]],
])("%s %j has the problems %j", (type, data, problems) => {
  // The ticket block is there so that "missingTicket" doesn't turn up in every row.
  expect(designProblems(normalizeTicketDesignDocument({ blocks: [{ type: "ticket" }, { type, data }] }))).toEqual(
    problems,
  );
});

// An unusable brand font is offered only while it is the current one, and so is a font that the
// kit no longer holds.
test.each([
  ["times", []],
  ["brand:worn", ["fonts.unusable"]],
  ["brand:gone", ["fonts.removed"]],
])("the font %s stays on offer", (current, more) => {
  const font = (key: string, usable: boolean) => ({ key, name: key, usable, reason: "" });
  const kit = [font("brand:own", true), font("brand:own", true), font("brand:worn", false)];
  const options = fontOptions(["times"], kit, current, ((key: string) => key) as TFunction);
  expect(options.map(({ label }) => label)).toEqual(["fonts.times", "fonts.brandKit", ...more]);
});

test("a brand's first design is named after its starter, and becomes the default", async () => {
  const { sent } = await openScreen("/brand/11/ticket-designs");
  await screen.findByText("No ticket designs yet");
  await press("New design");
  await press(/^Classic/, await findDialog());
  await press("Create design");
  await screen.findByText("This is the brand's default design.");
  // The name was left blank and the box untouched: "Classic" comes from the chosen starter, and
  // `makeDefault` is true because the brand had no designs.
  expect(sent(/POST .*ticket-designs$/)).toEqual([{ name: "Classic", starter: "classic", makeDefault: true }]);
});

test("blocks are added, copied and moved; numbers stay in range; a bad link isn't saved", async () => {
  const { world, user } = await openScreen("/brand/10/ticket-designs/1", { as: USERS.marketing });
  const ticket = within(await screen.findByRole("listitem", { name: "Ticket" }));
  // The ticket block can't be copied or removed, which keeps a design from losing it here.
  expect(ticket.queryByRole("button", { name: /Copy|Remove/ })).toBeNull();
  await choose("Add a block", "Image");
  await fill({ Width: "150", Link: "file:///secrets" });
  await press("Save changes");
  await screen.findByText("Enter an address that starts with https://.");
  // The version is still 1, so the refused save changed nothing in the store.
  expect(designs(world).find("1")?.version).toBe(1);

  await fill({ Link: "" });
  await user.click(screen.getByRole("button", { name: "Copy Heading" }));
  // Only the copy is changed by this; the check below still finds "Before you come" in the
  // original.
  await fill({ Heading: "Getting here" });
  await press("Move Image up");
  await press("Save changes");
  await screen.findByText("Design saved.");
  // The image comes before the text block because it was moved up once. Its width of 150 was
  // brought down to 100.
  expect(designs(world).find("1")?.document.blocks.slice(2)).toMatchObject([
    { data: { text: "Before you come" } },
    { data: { text: "Getting here" } },
    { data: { width: 100, linkUrl: "" } },
    { type: "text" },
  ]);
});

test("what somebody types in a design stays when a colleague deletes it", async () => {
  const { world, sent } = await openScreen("/brand/10/ticket-designs/1");
  await screen.findByLabelText("Name");
  await fill({ Name: "Velvet" });
  // Removed straight from the store, so the open screen doesn't hear of it until it saves.
  designs(world).remove("1");
  await press("Save changes");
  await screen.findByRole("alert");
  // One request loaded the design and one followed the failed save. The second finds nothing, yet
  // the form stays, because the designer shows "not found" only when no form is open.
  expect(sent(/GET .*designs\/1$/)).toHaveLength(2);
  expect(screen.getByLabelText("Name")).toHaveProperty("value", "Velvet");
});

test("a design is duplicated, and the copy made the default and deleted", async () => {
  const { world, user } = await openScreen("/brand/10/ticket-designs");
  // Looks up the brand's last design anew on each call. After duplicating, that is the copy, so
  // the later steps act on it and not on the original.
  async function onNewest(entry: RegExp) {
    const { name } = designs(world)
      .all(({ brandId }) => brandId === "10")
      .at(-1)!;
    await press(/actions/i, (await screen.findByRole("link", { name })).closest("li")!);
    await user.click(await screen.findByRole("menuitem", { name: entry }));
  }
  await onNewest(/Duplicate/);
  await screen.findByRole("link", { name: /copy/i });
  await onNewest(/default/);
  await screen.findByText("Default");
  await onNewest(/Delete/);
  await press(/^Delete/, await findDialog());
  // The list is refreshed after the write, so the badge may take a moment to go, hence the
  // polling. Deleting the default leaves the brand with none.
  await expect.poll(() => screen.queryByText("Default")).toBeNull();
  expect(designs(world).all(({ brandId }) => brandId === "10")).toMatchObject([{ name: "House style" }]);
});
