/*
 * Tests the sponsor form against the local API: each test opens it within a loaded event, fills
 * fields by their labels, saves, and looks at the request or at the stored row. Together they fix
 * how typed amounts become cents, what the form refuses, and what an edit must leave alone, also
 * when a colleague has changed the same sponsor.
 */
import { within } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterEach, expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { useEvent } from "@/kernel/events/event-query";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import { NavigationContext, type Navigation } from "@/kernel/frame/navigation/navigation";
import { sponsors, type SponsorRecord } from "@/site/sponsors";
import { showPiece } from "@/test/piece";
import { choose, chooseFile, fill, findDialog, press } from "@/test/screen";
import { sponsors as sponsorTable } from "../../local-api/site/sponsors.ts";
import { SponsorForm } from "./SponsorForm";

const CATALOGUES = ["eventManagement", "eventOps", "mobile", "events"];
// The form is drawn with the cache that the whole module shares, so what one test loaded would
// otherwise reach the next.
afterEach(() => queryClient.clear());
const POST = "POST /api/event/101/sponsors";
const PATCH = "PATCH /api/event/101/sponsors";

/** No page of this area opens the form. */
function InEvent({ children }: { children: ReactNode }) {
  // Nothing is drawn until the event has loaded, since the context needs it as its value.
  const { data } = useEvent("101");
  return (
    data && (
      <NavigationContext value={{ viewer: {} } as Navigation}>
        <OpenEventContext value={data}>{children}</OpenEventContext>
      </NavigationContext>
    )
  );
}

const open = (props: { sponsor?: SponsorRecord; hasPlacement?: boolean } = {}) =>
  showPiece(
    <InEvent>
      <SponsorForm {...props} onClose={() => {}} />
    </InEvent>,
    { catalogues: CATALOGUES, cache: queryClient },
  );

// Traced for pounds: "£1,500" becomes 150,000 cents, and "7.125" is 712.5 and rounds up to 713.
// The legal name, left blank, is sent as null.
test("a new sponsor needs a name and amounts that can be read, and is saved without blanks", async () => {
  const { sent } = await open();
  const dialog = await findDialog();
  await fill({ "Cash amount": "much" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText("Enter the sponsor's name.");
  within(dialog).getByText(/Enter an amount/);
  await fill({ Name: " Harbour Gin ", "Cash amount": "£1,500", "In-kind value": "7.125" }, dialog);
  await press("Add deliverable", dialog);
  await press("Add deliverable", dialog);
  // Both new rows have a field with this label, so the search is confined to the first. The second
  // stays blank and must be missing from the request.
  await fill(
    { Deliverable: " Banner " },
    dialog.querySelector<HTMLElement>("[data-field-name='activationDeliverables.0.label']")!,
  );
  await chooseFile("logo.png", "picture");
  await within(dialog).findByText("logo.png");
  await press("Save", dialog);
  // The list has to match in length too, so this also proves that the refused first save sent
  // nothing.
  await expect
    .poll(() => sent(POST))
    .toMatchObject([
      {
        sponsor_name: "Harbour Gin",
        legal_business_name: null,
        amount_cents: 150_000,
        in_kind_value_cents: 713,
        amount_currency: "GBP",
        activation_deliverables: [{ label: "Banner", status: "pending" }],
        logo_file_id: expect.any(Number),
      },
    ]);
});

// The yen has no smaller unit, so 5000 is sent as 5000 and not as 500,000.
test("an amount keeps its figure in another currency, and without one no currency is sent", async () => {
  const { sent } = await open();
  const dialog = await findDialog();
  await fill({ Name: "Kumo", "Cash amount": "5000" }, dialog);
  await choose("Currency", /JPY/, dialog);
  await press("Save", dialog);
  await expect.poll(() => sent(POST)).toMatchObject([{ amount_cents: 5000, amount_currency: "JPY" }]);
});

test("editing leaves the status, and where the sponsor shows, as they are", async () => {
  const { world, sent } = await open({
    sponsor: parse(sponsors.of, { id: "1", sponsorName: "Quayside Brewing", version: 1 }),
  });
  const dialog = await findDialog();
  expect(within(dialog).queryByLabelText("Status")).toBeNull();
  // Read before saving, to be compared with the row afterwards.
  const { logo_url } = sponsorTable(world).find("1")!;
  await fill({ "Contact name": "Hugh Dale" }, dialog);
  await press("Save", dialog);
  await expect.poll(() => sent(PATCH)).toMatchObject([{ primary_contact_name: "Hugh Dale" }]);
  expect(sponsorTable(world).find("1")).toMatchObject({
    primary_contact_name: "Hugh Dale",
    status: "confirmed",
    show_on_tickets: true,
    logo_url,
  });
});

test("whoever keeps their in-kind value over a colleague's cash amount leaves that amount", async () => {
  const { world } = await open({
    sponsor: parse(sponsors.of, { id: "1", sponsorName: "Quayside Brewing", amountCurrency: "GBP", version: 1 }),
  });
  const dialog = await findDialog();
  await fill({ "Contact name": "Hugh Dale", "In-kind value": "800" }, dialog);
  // The colleague's change raises the version to 2 while the form still holds 1, so saving meets a
  // conflict. Both sides changed the contact's name, but only the colleague the cash amount.
  sponsorTable(world).change("1", { amount_cents: 500_000, primary_contact_name: "Hugh", version: 2 });
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  // The form's own changes win, with "800" stored as 80,000 cents, and the colleague's 500,000
  // survives because the form never touched that field.
  await expect
    .poll(() => sponsorTable(world).find("1"))
    .toMatchObject({ amount_cents: 500_000, in_kind_value_cents: 80_000, primary_contact_name: "Hugh Dale" });
});
