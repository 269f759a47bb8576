/*
 * Checks the workspace in its demonstration mode: which example records an event gets, how lists
 * behave on screen, how an attachment becomes a document, and what the example searches answer.
 * The screen tests record the requests sent, which shows whether a list came from the examples or
 * from the server. The attachment test reads the query cache that the ingestion writes to.
 */
import { screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { documents } from "@/artists/documents";
import { queryClient } from "@/kernel/cache/query-client";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { collectionQuery } from "../collection-rows";
import { ingestEmailAttachment } from "../conversations";
import { searchDemoFlights, searchDemoHotels, searchDemoSuppliers } from "./searches";
import { demoRecords } from "./seeds";

// Vitest lifts this above the imports, so the modules loaded there already see the demonstration
// mode.
vi.mock("../workspace-mode", () => ({ isWorkspaceLive: false }));

/**
 * The cast is only for the compiler: talent bookings have numbers as ids, as the expectation below
 * shows.
 */
const idsOf = (kind: string, verticals: string[]) =>
  demoRecords(kind, verticals).map((row) => (row as { id: string }).id);

test("the examples go by the kinds of event", () => {
  // With a convention among the kinds, the exhibitors are exactly these four; a conference alone
  // starts with another set.
  expect(idsOf("exhibitor", ["conference", "convention"])).toEqual(["exh-c1", "exh-c2", "exh-c3", "exh-c4"]);
  expect(idsOf("exhibitor", ["conference"])[0]).toBe("exh-1");
  expect(idsOf("conference_proposal", ["conference", "convention"])).toHaveLength(5);
  // Only the end of the list is fixed here, so examples may be added before these four.
  expect(idsOf("talent_booking", ["film_festival", "conference"]).slice(-4)).toEqual([9001, 9002, 9101, 9102]);
  for (const kind of ["exhibitor", "film", "conference_proposal"]) expect(idsOf(kind, ["music"])).toEqual([]);
});

test("lists start with examples, and nothing that is changed there is sent", async () => {
  const { sent, user } = await openScreen("/event/101/management/crew");
  await screen.findByRole("row", { name: /Nia Okafor/ });
  await press("Add crew member");
  await fill({ Name: "Ida Holm" }, await findDialog());
  await press("Save", await findDialog());
  await press(/actions/i, await screen.findByRole("row", { name: /Ida Holm/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Remove crew member" }));
  await press("Remove crew member", await findDialog());
  await screen.findByText("Crew member removed");
  // The message awaited above shows that the removal is through. queryByRole gives null for a
  // missing row, where getByRole would throw.
  expect(screen.queryByRole("row", { name: /Ida Holm/ })).toBeNull();
  expect([...sent("GET /api/event/101/crew"), ...sent("POST /api/event/101/crew")]).toEqual([]);
});

test("lists without examples are the server's", async () => {
  const { sent } = await openScreen("/event/101/management/risks");
  await screen.findAllByRole("row");
  expect(sent("GET /api/event/101/risks")).toHaveLength(1);
});

test("an email's attachment becomes one document, which is read after a while", async () => {
  await openScreen("/event/101/management/crew");
  // Faked only once the screen is open, and only setTimeout, so that promises still settle by
  // themselves while the test steps through the delays of the reading.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const file = ["101", "thread-1", "message-1"] as const;
  const id = await ingestEmailAttachment(...file, "Paper Lanterns contract.pdf");
  // The first call has written the document's id into the cached thread, and the second finds it
  // there instead of making another document.
  expect(await ingestEmailAttachment(...file, "Paper Lanterns contract.pdf")).toBe(id);
  expect(await ingestEmailAttachment(...file, "Other.pdf")).toBeUndefined();
  const read = () => queryClient.getQueryData(collectionQuery(documents, "101").queryKey);
  // A single entry in the list proves that the repeated call added nothing. The subject is the
  // thread's own.
  expect(read()).toMatchObject([{ id, subject: { type: "artist" }, analysis: { status: "pending" } }]);
  vi.advanceTimersByTime(600);
  expect(read()).toMatchObject([{ analysis: { status: "analyzing" } }]);
  // Together with the 600 before, 3500 milliseconds have passed.
  vi.advanceTimersByTime(2900);
  expect(read()).toMatchObject([{ module: "finance", analysis: { status: "analyzed", documentType: "contract" } }]);
  // Fake timers would otherwise stay on for the tests that follow.
  vi.useRealTimers();
});

test("searches answer by what is asked for", () => {
  const location = { kind: "city", city: "Bristol" } as const;
  const pricesFor = (minStarRating?: number) =>
    searchDemoHotels({ location, requirements: { minStarRating } }).map((hotel) => hotel.pricePerNightAmountCents);
  // The order counts too, and it isn't that of the prices.
  expect(pricesFor()).toEqual([19_000, 13_300, 13_700]);
  expect(pricesFor(5)[0]).toBe(25_500);
  expect(searchDemoSuppliers({ category: "catering", resultLimit: 2 }).map(({ id }) => id)).toEqual([
    "vendor-catering-1",
    "vendor-catering-2",
  ]);
  const legs = [{ origin: "LHR", destination: "CDG", departDate: "2027-06-01" }];
  const [direct] = searchDemoFlights({ cabinClass: "business", passengers: { adults: 2, infants: 1 }, legs });
  // The infant isn't counted in the notes: two adults and one infant read as "2 passengers".
  expect(direct).toMatchObject({ pricePerPassengerAmountCents: 57_600, notes: "2 passengers, business" });
});
