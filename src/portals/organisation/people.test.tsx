/*
 * Exercises the organisation page's people list, partly through the screen as a visitor and partly
 * by calling the link endpoints directly with the test client. Several tests then look into the
 * world behind the page, so they check what is stored as well as what is shown. Some also change
 * those records by hand in the middle of a test, to play somebody else's change or a new limit.
 * Where failNext reports status 0 with isCarriedOut, the server has done the work and only the
 * answer is lost, so the test's second attempt meets its own first one.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { links } from "../../../local-api/portals/links.ts";
import { organisations } from "../../../local-api/people/organisations.ts";
import { namedIn, passes, passGroups } from "../../../local-api/people/passes.ts";
import { signIn } from "../../../local-api/test-client.ts";

/**
 * Code point 65 is "A", so the names run from "Reporter Ax" to "Reporter Jx". The last letter but
 * one tells them apart.
 */
const NAMES = Array.from({ length: 10 }, (_, at) => `Reporter ${String.fromCodePoint(65 + at)}x`);

test("a press team adds ten people, two over its quota, who stay in the list until there is room", async () => {
  const { world, failNext } = await openScreen("/organisation/demo", { as: "visitor" });
  const group = passGroups(world).find("1")!;
  // Laila Prosser has one of the nine passes already, which leaves room for eight of the ten.
  group.quota = 9;
  // A function rather than a list, because the names are read again after each change.
  const named = () => namedIn(world, "1").map(({ person_name }) => person_name);

  await press("Add a list");
  const list = ["Name;Role;Email", ...NAMES.map((name) => `${name};Writer;Vegan;${name.at(-2)}@gazette.example`)];
  await chooseFile("people.csv", list.join("\r\n"));
  await screen.findByRole("button", { name: "Add 10 people" });
  // Eight people are saved by this request although the page never hears of it.
  failNext("POST /api/links/organisation/demo/people", { status: 0, isCarriedOut: true });
  await press("Add 10 people", await findDialog());
  await screen.findByText(/may have been saved/);
  // Sends the same ten again. The eight who were saved the first time must neither be added twice
  // nor be reported as refused.
  await press("Add 10 people", await findDialog());
  await screen.findByText("8 people added.");
  await screen.findByText("2 people were not added. Every pass has a name already.");
  expect(named()).toEqual(["Laila Prosser", ...NAMES.slice(0, 8)]);
  // Index 0 is Laila Prosser, so index 1 is the first line of the sheet, "Reporter Ax".
  expect(namedIn(world, "1")[1]).toMatchObject({
    email: "A@gazette.example",
    role: "Writer, Vegan",
    status: "waiting",
  });

  const dialog = await findDialog();
  // "Reporter Hx" is the eighth name and got the last free pass; "Reporter Ix" is the ninth and
  // the first to stay in the dialog.
  expect(within(dialog).queryByText("Reporter Hx")).toBeNull();
  await within(dialog).findByText("Reporter Ix");
  // Null lifts the limit, so the two who are left fit in without the file being chosen again.
  group.quota = null;
  await press("Add 2 people", dialog);
  // One from before, eight from the first round and two from this one make eleven.
  await waitFor(() => expect(named()).toHaveLength(11));
});

test("a sheet with first and last names in two columns adds two sisters under their whole names", async () => {
  await openScreen("/organisation/demo", { as: "visitor" });
  await press("Add a list");
  // The sisters share a surname and an email address, so neither of these may be taken as a sign
  // that they are one person.
  const sisters = ["1,Walsh,Erin,Flute,walsh@home.example", "2,Walsh,Niamh,Oboe,walsh@home.example"];
  // The surname stands before the first name here, and a running number before both. The whole
  // name has to come out as "Erin Walsh", without the number.
  await chooseFile("school.csv", ["No.,Surname,First name,Instrument,Email", ...sisters].join("\n"));
  await screen.findByRole("button", { name: "Add 2 people" });
  await screen.findByText("Erin Walsh");
  await screen.findByText("Niamh Walsh");
});

// Each case gives the headings, one line under them and the name that should come out. Together
// they cover commas, semicolons and tabs, surnames split over two columns, and one heading for the
// whole name. Given names go first whatever the order of the columns, as "García,López,María"
// becomes "María García López", but the Japanese name keeps its family name in front.
test.each([
  ["Nombre,Apellidos,Correo,Puesto", "María,García López,maria@luz.example,Montaje", "María García López"],
  ["Apellido paterno,Apellido materno,Nombre(s),Puesto", "García,López,María,Montaje", "María García López"],
  ["Name;Vorname;E-Mail;Aufgabe", "Groß;Jana;jana@licht.example;Montage", "Jana Groß"],
  ["姓\t名\t担当", "山田\t太郎\t設営", "山田 太郎"],
  ["Nom complet\tRôle", "Inès Petit\tMontage", "Inès Petit"],
  ["Nombre y apellidos\tPuesto", "María García\tMontaje", "María García"],
  ["Vor- und Nachname;Aufgabe", "Jana Groß;Montage", "Jana Groß"],
])("a list under %s names its people whole", async (headings, line, person_name) => {
  const { body } = await signIn().post("links/organisation/demo/people/read", { text: `${headings}\n${line}` });
  // The roles in the cases begin with "Mont" or "設営", so this also proves that the column for the
  // job was not drawn into the name.
  expect(body.data.people).toMatchObject([{ person_name, role: expect.stringMatching(/^(Mont|設営)/) }]);
});

test("a phone number in a list without headings is no number plate", async () => {
  // With no headings, each value has to be recognised by its form. The phone number and the date
  // both come before the real plate, and neither may end up as the plate or the role.
  const text = "Jana Groß, jana@licht.example, 7700900123, 2027-01-29, Rigger, AB12 CDE";
  const { body } = await signIn().post("links/organisation/demo/people/read", { text });
  expect(body.data.people).toMatchObject([{ role: "Rigger", vehicle_plate: "AB12 CDE" }]);
});

test("whoever gives a pass another name reads what that means for it", async () => {
  const { user } = await openScreen("/organisation/demo", { as: "visitor" });
  await press("More actions: Laila Prosser");
  await user.click(await screen.findByRole("menuitem", { name: /^Edit/ }));
  const dialog = await findDialog();
  // The warning depends on the name being different, so it must be absent while the form still
  // holds the name it opened with.
  expect(within(dialog).queryByText(/^A new name may need approval/)).toBeNull();
  await fill({ "Full name": "Leila Prosser" }, dialog);
  await within(dialog).findByText(/^A new name may need approval/);
});

test("somebody whose name is corrected after a lost answer is on the list once", async () => {
  const { world, failNext } = await openScreen("/organisation/demo", { as: "visitor" });
  await press("Add a person");
  await fill({ "Full name": "Ann Le" }, await findDialog());
  // "Ann Le" is stored by this request, while the dialog stays open as if nothing were certain.
  failNext("POST /api/links/organisation/demo/people", { status: 0, isCarriedOut: true });
  await press("Add a person", await findDialog());
  await screen.findByText(/may have been saved/);
  // The correction makes the second request differ from the first, so it can't be recognised
  // simply by being identical.
  await fill({ "Full name": "Ann Lee" }, await findDialog());
  await press("Add a person", await findDialog());
  await screen.findByText(/is on your list already/);
  // The entry keeps the spelling of the first request. The corrected name is answered with a
  // message and not added as a third person.
  expect(namedIn(world, "1").map(({ person_name }) => person_name)).toEqual(["Laila Prosser", "Ann Le"]);
});

test("a pass whose holder is replaced waits for the approvers once more, also where it was issued", async () => {
  const client = signIn();
  const pass = namedIn(client.world, "1")[0]!;
  // Set straight on the record, so that the pass counts as issued and approved before the name
  // changes.
  Object.assign(pass, { status: "issued", approval: { status: "approved" } });
  await client.patch(`links/organisation/demo/people/${pass.id}`, { person_name: "Ann Lee" });
  // Both fields have to go back. An approval that was given for the former holder must not carry
  // over to the new one.
  expect(pass).toMatchObject({ person_name: "Ann Lee", status: "waiting", approval: { status: "pending" } });
});

test("whoever takes over an issued pass is sent it, and the code of whoever had it lets nobody in", async () => {
  const { world, patch } = signIn();
  const [pass] = passes(world).all(({ person_name }) => person_name === "Joss Talbot");
  // The code and the photo belong to the former holder; the test follows what becomes of each.
  Object.assign(pass!, { status: "issued", qr_code: "PASS", email: "joss@harbour.example", photo_url: "/joss.jpg" });
  const now = { person_name: "Ann Lee", email: "ann@harbour.example" };
  await patch(`links/organisation/demo-supplier/people/${pass!.id}`, now);
  // The pass stays issued under the new name, but the photo of the former holder is dropped.
  expect(pass).toMatchObject({ ...now, status: "issued", photo_url: null });
  expect(pass!.qr_code).not.toBe("PASS");
  // The new holder's message has to carry the code that is now on the pass, not the one that was
  // replaced.
  expect(lastMessageTo(world, now.email)).toMatchObject({ code: pass!.qr_code });
});

test("two who change the same person's details keep what the other has changed", async () => {
  const { world, user } = await openScreen("/organisation/demo", { as: "visitor" });
  await press("More actions: Laila Prosser");
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  await fill({ Role: "Writer" }, await findDialog());
  // Changed behind the open dialog, as if a colleague had saved a plate in the meantime. The form
  // was filled before this and knows nothing of it.
  namedIn(world, "1")[0]!.vehicle_plate = "AB12 CDE";
  await press("Save", await findDialog());
  // The saved role and the colleague's plate both show, so saving the form did not write the old
  // plate back.
  await screen.findByText("Writer · AB12 CDE");
});

test("somebody is removed, comes back by undo, and adds their own photo by a link", async () => {
  const { world, user } = await openScreen("/organisation/demo", { as: "visitor" });
  await press("More actions: Laila Prosser");
  await user.click(await screen.findByRole("menuitem", { name: "Remove" }));
  await press("Remove", await findDialog());
  await press("Undo");
  await screen.findByText(/^Laila Prosser is on your list again, but needs a new pass\./);
  await press("Add photo: Laila Prosser");
  await press("Make a photo link", await findDialog());
  const field = await screen.findByLabelText<HTMLInputElement>("Photo link");
  // The email link carries its text in the "body" parameter, which must contain the same address
  // as the field on the page.
  const letter = new URL(screen.getByRole<HTMLAnchorElement>("link", { name: "Email the link" }).href);
  expect(letter.searchParams.get("body")).toContain(field.value);

  // Passing the same world on keeps the records, so the photo page and the page opened after it
  // see what was done before.
  await openScreen(new URL(field.value).pathname, { as: "visitor", world });
  await chooseFile("laila.png", "x".repeat(30_000));
  await screen.findByText("Thank you. Your photo is added.");
  await openScreen("/organisation/demo", { as: "visitor", world });
  await screen.findByText("Photo added");
});

test("a closed page is read-only, and a chosen language is this page's alone", async () => {
  const { world, user } = await openScreen("/organisation/demo", { as: "visitor" });
  await user.selectOptions(await screen.findByLabelText("Language"), "de");
  await waitFor(() => expect(document.documentElement.lang).toBe("de"));
  // The language reaches the document but not the stored preference, which would otherwise follow
  // the visitor to other pages.
  expect(localStorage.getItem("ksr_language")).toBeNull();
  await user.selectOptions(screen.getByRole("combobox"), "en-GB");
  await waitFor(() => expect(document.documentElement.lang).toBe("en-GB"));

  // Archived while the page is open, so its buttons are still there. The refusal has to come from
  // the server when the form is sent, and only then does the page turn read-only.
  organisations(world).find("1")!.archived = true;
  await press("Add a person");
  await fill({ "Full name": "Ann Lee" }, await findDialog());
  await press("Add a person", await findDialog());
  await screen.findAllByText(/^Changes (are )?closed/);
  await waitFor(() => expect(screen.queryByRole("button", { name: "Add a list" })).toBeNull());
  expect(links(world).find("organisation/demo")!.openedAt).not.toBeNull();
});

test("a section that can't be read leaves the others, and is asked for again", async () => {
  // Read at each request, so setting it to true lets the next answer through whole.
  let isWhole = false;
  function leaveOutPeople() {
    // Kept before the stub takes its place; otherwise the stub would call itself without end.
    const ask = fetch;
    // JSON.parse leaves out a property when its reviver returns undefined, so "groups" disappears
    // and the rest of the answer stays as it was.
    const without = (name: string, value: unknown) => (name === "groups" ? undefined : value);
    vi.stubGlobal("fetch", async (address: string, request: RequestInit) => {
      const answer = await ask(address, request);
      return isWhole || !address.endsWith("organisation/demo")
        ? answer
        : Response.json(JSON.parse(await answer.text(), without));
    });
  }
  // The caught error is expected here and would only fill the test output.
  vi.spyOn(console, "error").mockImplementation(() => {});
  await openScreen("/organisation/demo", { as: "visitor", before: leaveOutPeople });
  await screen.findByText("This section didn't load");
  expect(screen.queryByRole("button", { name: "Add a person" })).toBeNull();
  isWhole = true;
  await press("Try again");
  await screen.findByRole("button", { name: "Add a person" });
});
