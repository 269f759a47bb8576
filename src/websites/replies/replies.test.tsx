/*
 * Follows form replies from a visitor's post to the list, the status buttons and the downloaded
 * file, against a local API with its records in a World. The tests read results in two places: on
 * the screen, and in the World's records or the requests sent. Several wait for old content to go
 * before they press again, because the panel keeps earlier rows while new ones load.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, fill, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock";
import { createApi } from "../../../local-api/server";
import { blocks, sites, submissions } from "../../../local-api/websites/records";
import { publish } from "../../../local-api/websites/sites";
import { World } from "../../../local-api/world";

const PANEL = "/brand/10/websites/1?panel=forms";
/**
 * Finds the whole list item around a text, so that presses and checks stay within one reply.
 */
const replyOf = async (text: string) => (await screen.findByText(text)).closest("li")!;

test("a visitor's answer to an own question is read, archived, and can be taken back", async () => {
  const world = new World();
  blocks(world).change("110", {
    content: { mode: "custom", fields: [{ key: "sum", label: "How much is it?", type: "text", required: true }] },
  });
  // The own question is published before the visitor posts, so the form answered is the one that
  // holds it.
  publish(world, sites(world).find("1")!, "Mara Lindqvist");
  const body = new URLSearchParams({ sum: "=1+1" });
  await createApi(world).request("http://lantern-hall.localhost/forms/110", { method: "POST", body });

  const { failNext } = await openScreen(PANEL, { world });
  await screen.findByRole("button", { name: "Form replies (3)" });
  await press("Mark as read", await replyOf("=1+1"));
  // The posted reply is the newest record, hence the last one.
  await waitFor(() => expect(submissions(world).all().at(-1)!.status).toBe("read"));

  (await screen.findByRole("tab", { name: "Read" })).click();
  // Rows of the earlier tab stay for a while, inert. Waiting until another reply has gone makes
  // sure the next press lands in the new list.
  await waitFor(() => expect(screen.queryByText("edith@crane.example")).toBeNull());
  failNext("PATCH", { status: 500 });
  await press("Archive", await replyOf("=1+1"));
  await screen.findByText("We couldn’t update that submission. Please try again.");
  // After the refused update the reply is still in its place with its buttons, so the same press
  // can be made again.
  await press("Archive", await replyOf("=1+1"));
  await waitFor(() => expect(screen.queryByText("=1+1")).toBeNull());
  expect(submissions(world).all().at(-1)!.status).toBe("archived");
});

test("replies are read whether their fields come as a list, by name or in no form that is known", async () => {
  const { answerWith } = await openScreen("/brand/10/websites/1");
  const reply = { status: "read", form_type: "contact_form", created_at: "2027-01-04 12:00:00" };
  // Three shapes of fields are answered: a list, an object by name, and a bare text. The object's
  // number 40 is expected as the text "40".
  answerWith(/submissions/, {
    data: [
      { ...reply, id: 1, fields: [{ label: "name", value: "Aisha" }] },
      { ...reply, id: 2, fields: { message: "Do you have lockers?", event_type: "Wedding", "Seats: how many?": 40 } },
      { ...reply, id: 3, email: "tom@reed.example", fields: "Call me" },
    ],
  });
  await press(/^Form replies/);
  const answersOf = async (text: string) =>
    [...(await replyOf(text)).querySelectorAll("dt, dd")].map(({ textContent }) => textContent);
  expect(await answersOf("Aisha")).toEqual(["name", "Aisha"]);
  expect((await answersOf("Wedding")).join("|")).toBe(
    "Message|Do you have lockers?|Type of event|Wedding|Seats: how many?|40",
  );
  // A text that can't be read as fields must not be told as a form left empty.
  expect(within(await replyOf("tom@reed.example")).queryByText("No details were filled in.")).toBeNull();
  screen.getByRole("button", { name: "Download" });
});

test("a download goes on while its panel is closed, and is saved once", async () => {
  const save = vi.spyOn(URL, "createObjectURL");
  const world = new World();
  submissions(world).change("5", { fields: [{ label: "Message", value: "=1+1" }] });
  const { sent } = await openScreen(PANEL, { world });
  // With the clock stopped the export can't finish by itself. It is moved on by three seconds
  // while the panel is closed, which shows that the download doesn't depend on the panel being
  // open.
  world.clock.stop();
  await choose("Form", "Contact form on Visit");
  await press("Download");
  await screen.findByText("Preparing your file…");
  await press("Pages");
  world.clock.advance(3 * SECOND);
  await press(/^Form replies/);
  await waitFor(() => expect(screen.queryByText("Preparing your file…")).toBeNull());
  // The panel is closed and opened once more to show that a finished file isn't fetched or saved
  // again.
  await press("Pages");
  await press(/^Form replies/);
  await screen.findByText("aisha@khan.example");
  expect(sent(/exports\/\d+\/file/)).toHaveLength(1);
  expect(save).toHaveBeenCalledOnce();
  const text = await (save.mock.calls[0]![0] as Blob).text();
  // The apostrophe makes a spreadsheet take the answer as text and not work it out as a formula.
  // The next check shows that choosing one form keeps the others' replies out.
  expect(text).toContain("'=1+1");
  expect(text).not.toContain("Aisha");
});

test("a download that fails says why, and goes on where it stopped", async () => {
  const { failNext, sent, user } = await openScreen(PANEL);
  failNext("POST /api/brands/10/sites/1/submissions/exports", { status: 422, code: "export_too_large" });
  await press("Download");
  await screen.findByText(/more than 20,000 replies/);
  failNext(/exports\/\d+\/file/, { status: 404 });
  const bar = screen.getByRole("region", { name: "Download replies" });
  await press("Try again", bar);
  // The longer timeout replaces the default of one second, which preparing an export can outlast.
  await within(bar).findByText(/We couldn’t prepare the download/, undefined, { timeout: 8000 });
  await press("Try again", bar);
  await waitFor(() => expect(within(bar).queryByRole("alert")).toBeNull());
  // Three tries make two requests for an export: the first was refused, the second was accepted
  // but its file failed, and the third went on with that export.
  expect(sent("POST /api/brands/10/sites/1/submissions/exports")).toHaveLength(2);
  await user.click(screen.getByRole("tab", { name: "Archived" }));
  await screen.findByText(/green scarf/);
});

test("where replies and forms are read, it says that nobody hears of them until there is an address", async () => {
  const world = new World();
  delete sites(world).find("1")!.settings.notify_email;
  await openScreen(`${PANEL}&shown=103`, { world });
  await press("Contact form");
  // One notice stands in the replies panel and one in the form's own panel, so "Open settings" has
  // to be pressed within the latter.
  await waitFor(() => expect(screen.getAllByText(/^Nobody gets an email/)).toHaveLength(2));
  await press("Open settings", await screen.findByRole("complementary", { name: "Contact form" }));
  await fill({ "Send form replies to": "office@lanternhall.example" });
  await press("Save changes");
  await screen.findByText("Saved");
  await press(/^Form replies/);
  await press("Contact form");
  // The list has to be there before the notice is looked for, or its absence would prove nothing.
  await screen.findByText("aisha@khan.example");
  expect(screen.queryByText(/^Nobody gets an email/)).toBeNull();
});
