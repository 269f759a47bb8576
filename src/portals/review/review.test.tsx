/*
 * Runs the review page against the local API and checks both what is on screen and what that API
 * has stored. The tests cover a score whose answer gets lost, hidden names, and a second reading
 * of the page after more was loaded. Where a test changes the world directly, it stands for
 * something the team does while the page is open or before it opens.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { fill, openScreen, press } from "@/test/screen";
import { applicationReviews, applications, reviewSettings } from "../../../local-api/site/applications.ts";
import { World } from "../../../local-api/world.ts";

const cards = () => screen.findAllByRole("article");
/**
 * Names are read from the cards' labels, in the order on screen.
 */
const names = async () => (await cards()).map((card) => card.getAttribute("aria-label"));

test("an expert scores one application after another, and a lost answer scores once", async () => {
  const { world, failNext } = await openScreen("/review/demo", { as: "visitor" });
  await screen.findByText("You have scored 2 of 30");
  expect((await names()).slice(0, 2)).toEqual(["Orla Finch", "Build a lantern that floats"]);
  const [first] = await cards();
  await fill({ "Comment (optional)": "A tall singer" }, first);
  await press("4", first);
  // The score is carried out but its answer never arrives, so the page can only say that it may
  // have been saved.
  failNext("/score", { status: 0, isCarriedOut: true });
  await press("Save score", first);
  await screen.findByText(/may have been saved/);
  // The same score goes out again. The count must go from 2 to 3, not to 4, and the stored review
  // must not be marked as changed.
  await press("Save score", first);
  await screen.findByText("You have scored 3 of 30");
  expect(applicationReviews(world).find("1/1")).toMatchObject({ score: 4, comment: "A tall singer", changed: false });
  expect(applications(world).find("1")?.status).toBe("in_review");
  await waitFor(() => expect(document.activeElement?.getAttribute("aria-label")).toBe("Build a lantern that floats"));

  await press("All (30)");
  await within((await cards())[0]!).findByText("4 out of 5");
});

test("an act that applied by a form has no names on its card once applicants' names are hidden", async () => {
  // The world is prepared before the screen opens, so the page is read with the names already
  // hidden.
  const world = new World();
  const answers = ["Genre", "People in the act"].map((question) => ({ question, answer: `Their ${question}` }));
  applications(world).change("1", { title: "Finch & Daughters", answers });
  reviewSettings(world).change("1", { hide_names: true });
  await openScreen("/review/demo", { as: "visitor", world });
  // The title holds a name as well, so the card falls back to "Untitled application".
  expect((await names()).slice(0, 2)).toEqual(["Untitled application", "Build a lantern that floats"]);
  screen.getByText("Their Genre");
  expect(screen.queryByText("Their People in the act")).toBeNull();
});

test("what was loaded stays when the page is read again, and a decided application goes", async () => {
  const { world } = await openScreen("/review/demo", { as: "visitor" });
  expect(await cards()).toHaveLength(10);
  await press("Show more");
  await waitFor(async () => expect(await cards()).toHaveLength(22));
  const last = (await cards()).at(-1)!;
  await fill({ "Comment (optional)": "Typed before" }, last);
  // Decided behind the page's back: the card is still on screen, and only saving a score on it
  // brings the decision to light.
  applications(world).change("3", { status: "accepted" });
  // The second card on the page, which shows the application with id "3".
  const [, third] = await cards();
  await press("1", third);
  await press("Save score", third);
  // The refused score doesn't count, so 2 stays, while the total drops from 30 to 29.
  await screen.findByText("You have scored 2 of 29");
  await screen.findByText(/has already decided on this application/);
  act(() => void refresh({ path: "links" }));
  expect(within(last).getByLabelText<HTMLTextAreaElement>(/Comment/).value).toBe("Typed before");
  expect(await names()).not.toContain("Build a lantern that floats");
});
