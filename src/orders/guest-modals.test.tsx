/*
 * Mounts two guest dialogs on their own, with the network simulated, and checks what they hand on:
 * seat tickets grouped by type to `onIssued`, and an invitation to the API. The first test also
 * goes through a lost answer and a second attempt.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { Event } from "@/kernel/events/event";
import { queryClient } from "@/kernel/cache/query-client";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import type { EmailTemplate } from "@/messaging/email-template-service";
import { showPiece } from "@/test/piece";
import { choose, fill, press } from "@/test/screen";
import type { GuestSeating } from "./guest-seating";
import { GuestTicketsModal } from "./GuestTicketsModal";
import { InviteToBuyModal } from "./InviteToBuyModal";

/**
 * Each seat's fields form a group named by the seat's label, which keeps equal field names apart.
 */
const group = (name: string) => screen.findByRole("group", { name });

test("seats keep their holders' names while others come and go, and go out by ticket type", async () => {
  // The form starts with the first three. The chart's button later reports the last three, so A-0
  // is gone and A-2 is new.
  const seats = [
    { id: "a0", label: "A-0", category: "front" },
    { id: "a1", label: "A-1", category: "front" },
    { id: "b1", label: "B-1", category: "back" },
    { id: "a2", label: "A-2", category: "front" },
  ];
  const seating: GuestSeating = {
    chartEventIdOf: () => "chart",
    categories: [
      { category: "front", ticketTypes: [{ ticketType: "203", label: "Balcony" }] },
      { category: "back", ticketTypes: [{ ticketType: "204", label: "Student" }] },
    ],
    seats: seats.slice(0, 3),
    // Stands in for the real chart and reports the whole selection at once, as a chart does at
    // every change.
    renderChart: ({ setSeats }) => (
      <button type="button" onClick={() => setSeats(seats.slice(1))}>
        Pick A-2
      </button>
    ),
    prepareGuestSeats: vi.fn<GuestSeating["prepareGuestSeats"]>(async () => {}),
  };
  const onIssued = vi.fn<() => void>();
  const { failNext } = await showPiece(
    <GuestTicketsModal
      isModalOpen
      closeModal={() => {}}
      event={{ id: "101", displayName: "Winter Lights", flagSeatMapAllowed: true } as Event}
      selectedSubmission={{ firstName: "Ada", lastName: "Byron", email: "ada@x.example" }}
      {...{ seating, onIssued }}
    />,
    { catalogues: ["events", "customers"], cache: queryClient },
  );
  // A-1 and B-1 are named before the selection changes. Names kept by position would slip to
  // another seat once A-0 is removed.
  await fill({ "First Name": "Ada", "Last Name": "Byron" }, await group("A-1"));
  await fill({ "First Name": "Bo", "Last Name": "Li" }, await group("B-1"));
  await press("Remove A-0");
  await press("Pick A-2");
  await fill({ "First Name": "Cy", "Last Name": "Ng" }, await group("A-2"));
  // The tickets are issued but the answer is lost, so the form can't know whether it worked.
  failNext("POST /api/events/101/guest-tickets", { status: 0, isCarriedOut: true });
  document.querySelector("form")!.requestSubmit();
  await screen.findByText(/may have been saved/);
  await screen.findByText(/already ha/);
  // Sends the same form again, despite the notice that these guests already have tickets.
  document.querySelector("form")!.requestSubmit();

  // Two orders come of three seats: A-1 and A-2 share type 203 and go out under the first holder,
  // Ada; B-1 is of type 204. Bo has no address typed in, so Ada's is used.
  await waitFor(() =>
    expect(onIssued).toHaveBeenCalledWith([
      expect.objectContaining({ first_name: "Ada", ticketTypeID: "203", quantity: 2, seats_io_seats: "a1,a2" }),
      expect.objectContaining({ first_name: "Bo", email: "ada@x.example", ticketTypeID: "204", quantity: 1 }),
    ]),
  );
  // The second time, the seats are taken by these tickets.
  expect(seating.prepareGuestSeats).toHaveBeenCalledExactlyOnceWith(
    "101",
    expect.objectContaining({ length: 3 }),
    "main",
  );
});

// The open event comes from the context here, and the templates are passed in as a prop.
test("one known person is invited from elsewhere, with the templates on offer there", async () => {
  const { sent } = await showPiece(
    <OpenEventContext value={{ id: "101" } as Event}>
      <InviteToBuyModal
        isModalOpen
        closeModal={() => {}}
        selectedSubmission={{ firstName: "Ada", lastName: "Byron", email: "ada@x.example" }}
        emailTemplatesOption={[{ id: "1", name: "Accepted", subject: "Come", body: "<p>Do</p>" } as EmailTemplate]}
      />
    </OpenEventContext>,
    { catalogues: ["events", "customers"] },
  );
  await choose("Email Template", "Accepted");
  document.querySelector("form")!.requestSubmit();
  // Without further input the one recipient gets one ticket and one use.
  const recipients = [{ first_name: "Ada", email: "ada@x.example", maxQuantity: 1, maxUses: 1 }];
  await waitFor(() => expect(sent("POST /api/invitations")).toMatchObject([{ data: { subject: "Come", recipients } }]));
});
