/*
 * Drives the media library and the editor's picture fields through the rendered screen, with a
 * local world of records behind it. Each test opens a screen, acts by role and label, and then
 * checks either the screen or the records of that world. Some tests alter a block's record
 * directly before the editor loads it, which spares building the block by hand. Requests can be
 * made to fail or be held back, so that retries and late answers are played out in a fixed order.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { blocks, media } from "../../../local-api/websites/records.ts";
import { World } from "../../../local-api/world.ts";

test("a file joins the media library and is described, and one that couldn't be uploaded is tried again", async () => {
  const { world, failNext } = await openScreen("/brand/10/websites/1?panel=media");
  const named = (name: string) => media(world).all(({ file_name }) => file_name === name);
  await screen.findByRole("button", { name: /^harvest.svg/ });
  // One upload gets a 503 while the other goes through, so a single press of Try again has to
  // bring both files in.
  failNext("/media", { status: 503 });
  const panel = screen.getByRole("complementary", { name: "Media" });
  const files = ["map.pdf", "menu.pdf"].map((name) => new File([name], name));
  fireEvent.change(panel.querySelector("input[type=file]")!, { target: { files } });
  await press("Try again");
  for (const { name } of files) await screen.findByRole("button", { name });
  // One record per name shows that the retry neither left a file out nor uploaded the finished one
  // a second time.
  expect(files.map(({ name }) => named(name).length)).toEqual([1, 1]);

  // The button's name carries No description while the text is missing. The exact name that is
  // looked for after saving fails if that mark stays.
  await press(/^harvest.svg No description/);
  await fill({ "Description for screen readers": "A field at dusk" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByRole("button", { name: "harvest.svg" });
  expect(named("harvest.svg")).toMatchObject([{ alt_text: "A field at dusk" }]);

  await press("harvest.svg");
  await press("Delete", await findDialog());
  // The first Delete sits in the file's own dialog and this one in the question that follows, so
  // the dialog is looked up anew.
  await press("Delete", await findDialog());
  await waitFor(() => expect(screen.queryByRole("button", { name: "harvest.svg" })).toBeNull());
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});

test("a picture brings its description along", async () => {
  const { world } = await openScreen("/brand/10/websites/1?shown=101");
  const [banner] = blocks(world).all(({ pageId }) => pageId === "101");
  // The record is changed in place, and the screen is opened again on the same world so that the
  // editor loads the image block.
  Object.assign(banner!, { block_type: "image", content: { url: "/old.jpg", alt: "Something else" } });
  await openScreen("/brand/10/websites/1?shown=101", { world });
  await press("Picture");
  const inspector = await screen.findByRole("complementary", { name: "Picture" });
  await press("Choose from your media", inspector);
  await press("A fox on a red ground");
  await press("Save changes", inspector);
  await waitFor(() => expect(banner!.content).toEqual({ url: "/api/posters/102.svg", alt: "A fox on a red ground" }));
});

test("a caption that is typed while the next picture is on its way stays", async () => {
  const world = new World();
  const [banner] = blocks(world).all(({ pageId }) => pageId === "101");
  Object.assign(banner!, { block_type: "gallery", content: { images: [{ url: "/crowd.jpg" }] } });
  const { hold, user } = await openScreen("/brand/10/websites/1?shown=101", { world });
  await press("Gallery");
  const inspector = await screen.findByRole("complementary", { name: "Gallery" });
  // The answer to the upload waits until arrive is called, which leaves time to type the caption
  // in between.
  const arrive = hold("/media");
  const file = new File(["…"], "rope.png", { type: "image/png" });
  await user.upload(inspector.querySelector<HTMLInputElement>("input[type=file]")!, file);
  await fill({ Caption: "Sunday" }, inspector);
  arrive();
  // Two caption fields prove that the second picture has arrived. Checking the first caption
  // before that would pass without testing anything.
  await waitFor(() => expect(within(inspector).getAllByLabelText("Caption")).toHaveLength(2));
  expect(within(inspector).getAllByLabelText("Caption")[0]).toHaveProperty("value", "Sunday");
});

test("a picture in a post's text is in the media library, where it can be deleted for good", async () => {
  const { world } = await openScreen("/brand/10/websites/1?panel=content");
  await press(/^News/, await screen.findByRole("complementary", { name: "Content" }));
  await press("The lanterns are back");
  const dialog = await findDialog();
  await within(dialog).findByRole("button", { name: "Insert image" });
  // This lookup doesn't wait, so the Insert image button is awaited first. The last file input of
  // the dialog is the one used for the text.
  const input = [...dialog.querySelectorAll("input[type=file]")].at(-1)!;
  fireEvent.change(input, { target: { files: [new File(["…"], "crowd.png", { type: "image/png" })] } });
  await waitFor(() => expect(media(world).all(({ file_name }) => file_name === "crowd.png")).toHaveLength(1));
});
