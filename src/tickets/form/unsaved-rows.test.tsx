// The dialogs as the new-event wizard opens them: for rows of an event that doesn't exist yet.
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import type { ReactNode } from "react";
import { Provider } from "react-redux";
import { createMemoryRouter, RouterProvider } from "react-router";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createStore } from "@/kernel/store/store";
import { loadTexts, withTexts } from "@/test/texts";
import { AddOnFormDialog } from "../add-ons/AddOnFormDialog";
import { TicketTypeFormDialog } from "./TicketTypeFormDialog";

// All three mocks are hoisted above the imports by Vitest, so the dialogs already load with the
// replacements. UploadField and the text fields then render nothing.
vi.mock("@/kit/walkthrough/useWalkthrough");
vi.mock("@/kernel/form/upload-fields", () => ({ UploadField: () => null }));
vi.mock("./TicketTextFields", () => ({ TicketTextFields: () => null }));

/**
 * Loaded once, before any test runs, because the tests find fields and messages by their English
 * text.
 */
const wrapper = withTexts(await loadTexts(["events"]));
const [fetch, onSaved, onClose] = [vi.fn(), vi.fn(), vi.fn()];
const host = { isOpen: true, onSaved, onClose };

beforeEach(() => void vi.stubGlobal("fetch", fetch));
afterEach(() => {
  // Holds for each test here: rows of an event without an id must be handed back without a
  // request. It has to come before the mocks are cleared, which would wipe the recorded calls.
  expect(fetch).not.toHaveBeenCalled();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

/**
 * Each call builds its own store and query client, so no cached answer passes from one test to the
 * next.
 */
const show = (dialog: ReactNode) =>
  render(
    <Provider store={createStore()}>
      <QueryClientProvider client={new QueryClient()}>
        <RouterProvider router={createMemoryRouter([{ path: "/", element: dialog }])} />
      </QueryClientProvider>
    </Provider>,
    { wrapper },
  );

/**
 * Fills fields by label, then submits through the Name field, from which the event bubbles up to
 * the form. The pattern lets non-word characters such as a required mark follow the label, but no
 * further words: "Price" doesn't match "Price per table".
 */
function submit(texts: Record<string, string>) {
  for (const [label, value] of Object.entries(texts))
    fireEvent.change(screen.getByLabelText(new RegExp(`^${label}\\W*$`)), { target: { value } });
  fireEvent.submit(screen.getByLabelText(/^Name\W*$/));
}

/**
 * Saving is asynchronous, so the closing is awaited before the last call of onSaved is read. The
 * id must be undefined, as nothing was stored.
 */
async function savedValues() {
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(onSaved.mock.lastCall?.[0].id).toBeUndefined();
  return onSaved.mock.lastCall?.[0].values;
}

// These rows have no ids, so the row can be told from the others only by the name it opened with.
test("a row keeps its own name but can't take another's, and follows the currency chosen since", async () => {
  const row = { displayName: "Early", faceValue: "12.5", maxInventory: "40", selectedCurrency: "GBP" };
  const context = { currencyCode: "JPY" };
  show(
    <TicketTypeFormDialog
      {...host}
      mode="edit"
      context={context}
      initialValues={row}
      existingTickets={[row, { displayName: "Late" }]}
    />,
  );

  // Spaces and capitals don't make a name different: " late " collides with "Late".
  submit({ Name: " late " });
  await screen.findByText("A ticket type with this name already exists");
  // The yen has no decimals, so the 12.5 typed for pounds is no longer a valid price.
  expect(screen.getByLabelText(/^Price\W*$/).getAttribute("aria-invalid")).toBe("true");
  expect(onSaved).not.toHaveBeenCalled();

  submit({ Name: "Early", Price: "1250" });
  expect(await savedValues()).toMatchObject({ displayName: "Early", faceValue: "1250", selectedCurrency: "JPY" });
});

test("a new table is handed back", async () => {
  show(<TicketTypeFormDialog {...host} mode="create" kind="table" />);
  submit({
    Name: "Booth",
    "Price per table": "240",
    "Max number of sales": "6",
    "Maximum Guests Per Reservation": "8",
  });
  expect(await savedValues()).toMatchObject({ displayName: "Booth", maxInventory: "6", maxGuests: "8" });
});

// The option's value "row-1" stands in for an id and must come back unchanged in
// prerequisiteTicketTypeIds.
test("an add-on can require a ticket type that isn't saved either", async () => {
  const row = { name: "Parking", price: "5", stock: "20", ticketTypeNeeded: true };
  const context = { currencyCode: "EUR", ticketOptions: [{ value: "row-1", label: "Early" }] };
  show(<AddOnFormDialog {...host} mode="edit" context={context} initialValues={row} existingAddons={[row]} />);
  fireEvent.click(screen.getByLabelText("Early"));
  // No text is changed; this only submits.
  submit({});
  expect(await savedValues()).toMatchObject({ name: "Parking", prerequisiteTicketTypeIds: ["row-1"] });
});
