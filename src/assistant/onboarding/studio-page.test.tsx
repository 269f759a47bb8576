/*
 * Runs the onboarding screen against a World from the local API whose clock the tests move by
 * hand, so an artwork that is being composed is finished by advancing a minute. Topics get there
 * in two ways: a test talks to the assistant through the message field, or it puts memories
 * straight into the world. The assertions then wait for texts and images on the screen, because
 * requests and refetches settle in their own time.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { memories } from "../../../local-api/assistant/changing-scripts.ts";
import { studios } from "../../../local-api/assistant/onboarding.ts";
import { MINUTE } from "../../../local-api/clock.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/onboarding";
const PAINT = "POST /api/brands/10/onboarding-studio/artwork";
/**
 * A function, so that the document is searched afresh at each call.
 */
const understood = () => document.querySelectorAll('[data-topic-state="understood"]');
const artwork = { name: /at dusk/ };

/**
 * Returns once Send is pressed, not once the assistant has answered, so the caller has to wait for
 * the outcome itself.
 */
async function tell(words: string): Promise<void> {
  await screen.findByLabelText("Your message");
  await fill({ "Your message": words });
  await press("Send");
}

/**
 * With topics known before the page opens, a painting starts without a message being sent.
 */
function worldWithTopics(): World {
  const world = new World();
  for (const topic of ["identity", "audience"])
    memories(world).add({ id: `10/${topic}`, brandId: "10", topic, content: `Our ${topic}`, version: 1 });
  return world;
}

test("topics light up, an artwork is drawn once, and starting again clears both", async () => {
  const { world } = await openScreen(PAGE);
  await tell("Club nights by the harbour");
  await screen.findByText("1 of 6 topics");
  await tell("Students");
  await screen.findByText("Orin is composing your artwork…");
  // The text has no space because the topic's label and its summary sit in neighbouring elements.
  expect(understood()[1]?.textContent).toBe("AudienceStudents");

  world.clock.advance(MINUTE);
  const picture = await screen.findByRole("img", artwork);
  expect(picture.querySelector('[data-artwork-element="audience-crest"] path')?.getAttribute("pathLength")).toBe("1");
  await screen.findByText(/A wave for each thing/);

  await press("Start again");
  // The dialog's button has the same label as the page's, so this press is confined to the dialog.
  await press("Start again", await findDialog());
  await screen.findByText("0 of 6 topics");
  expect(screen.queryByRole("img", artwork)).toBeNull();
  expect(screen.queryByText("Students")).toBeNull();
  expect(memories(world).all()).toEqual([]);
});

test("what is learnt during a painting is painted next", async () => {
  const { world } = await openScreen(PAGE, { world: worldWithTopics() });
  await screen.findByText("Orin is composing your artwork…");
  // Added while the first artwork is still composing, so it takes a second painting to include it.
  memories(world).add({ id: "10/look", brandId: "10", topic: "look", content: "Neon", version: 1 });
  world.clock.advance(MINUTE);
  await screen.findByRole("img", artwork);
  await screen.findByText("Orin is composing your artwork…");
  world.clock.advance(MINUTE);
  await screen.findByText(/identity, audience, look/);
});

test("a painting that is answered after starting again is ignored", async () => {
  const world = worldWithTopics();
  let release = () => {};
  const { sent } = await openScreen(PAGE, { world, before: ({ hold }) => void (release = hold(PAINT)) });
  // The request has to be on its way before the restart, or there would be no late answer to
  // ignore.
  await waitFor(() => expect(sent(PAINT)).toHaveLength(1));
  await press("Start again");
  await press("Start again", await findDialog());
  await screen.findByText("0 of 6 topics");

  // The late request finds something to paint, as one that was answered before the restart did.
  for (const memory of memories(worldWithTopics()).all()) memories(world).add({ ...memory, id: `late/${memory.id}` });
  release();
  // The rejection is the pass: the text stays away for 300 ms. A single look right after the
  // release could succeed before the answer had arrived.
  await expect(screen.findByText(/is composing/, {}, { timeout: 300 })).rejects.toThrow(/./);
  expect(understood()).toHaveLength(0);
});

test("a failed artwork can be painted again, until the day's paintings are used up", async () => {
  const world = worldWithTopics();
  // Seven paintings already count for this day. One more is let through, and after it the button
  // is disabled.
  const paintings = Array.from({ length: 7 }, () => world.now().getTime());
  studios(world).add({ id: "10", restartedAt: null, paintings, artwork: { id: 7, version: 7, status: "failed" } });
  await openScreen(PAGE, { world });
  await screen.findByText(/could not be composed/);
  await press("Paint again");
  await screen.findByText("Orin is composing your artwork…");
  world.clock.advance(MINUTE);
  await screen.findByText(/the last artwork for today/);
  expect(screen.getByRole("button", { name: "Paint again" })).toHaveProperty("disabled", true);
});
