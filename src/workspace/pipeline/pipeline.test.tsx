/*
 * Drives the pipeline page in a simulated world through one long scenario, then checks the event
 * helpers by themselves. The steps build on each other: the counts of rows and requests include
 * what earlier runs left behind, so adding or moving a run changes the numbers expected later.
 */
import { focusManager } from "@tanstack/react-query";
import { act, screen, within } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { switchFeaturesOn } from "../../../local-api/outside/settings";
import { runPipeline } from "../../../local-api/workspace/pipeline";
import { World } from "../../../local-api/world";
import { parsePipelineEvent, pipelineEventAge, pipelineEventTitle } from "./pipeline-event";

test("a brand's steps arrive newest first, can be narrowed, and show in the assistant's panel too", async () => {
  const world = new World();
  switchFeaturesOn(world);
  const { user, sent } = await openScreen("/brand/10/intelligence/pipeline", { world });
  await screen.findByText("Waiting for pipeline activity");
  await press("Orin assistant");
  // Waits for two requests, the page's and the panel's, so that both are listening before the
  // first run starts.
  await expect.poll(() => sent("pipeline/events"), { timeout: 30_000 }).toHaveLength(2);
  runPipeline(world, "meeting", { brandId: "10", id: "1", title: "Kick-off", eventId: "101" });
  runPipeline(world, "document", { brandId: "10", id: "2", title: "" }, true);
  // This run belongs to brand 11. Were its steps to reach brand 10's page, there would be more
  // than the seven rows expected below.
  runPipeline(world, "thread", { brandId: "11", id: "3", title: "Another brand's" });
  world.clock.advance(5000);

  const page = within(screen.getByRole("main"));
  const rows = () => page.getAllByRole("listitem").map((row) => row.textContent);
  await page.findByText("Analysis failed");
  expect(rows()).toHaveLength(7);
  expect(rows()[0]).toContain("Analysis failed document #2");

  // In the background the page misses nothing, while the panel, which may be open in every tab, needs no connection.
  act(() => focusManager.setFocused(false));
  // The focus override is global. Undefined hands the decision back to the document's real
  // visibility, also when an assertion fails before the end.
  onTestFinished(() => focusManager.setFocused(undefined));
  runPipeline(world, "meeting", { brandId: "10", id: "4", title: "Wrap-up" });
  world.clock.advance(5000);
  // The seven rows from before and two of the new run, received without focus.
  await expect.poll(rows).toHaveLength(9);
  act(() => focusManager.setFocused(true));
  // One request more than before: the panel connects again on focus, while the page had kept its
  // connection.
  await expect.poll(() => sent("pipeline/events")).toHaveLength(3);
  await screen.findByText("+3 older events");
  // Of the brand's runs only "Kick-off" carries event 101, so two of the nine rows remain.
  await press("Event #101");
  expect(rows()).toEqual([expect.stringContaining("Meeting analysed"), expect.stringContaining("in review Kick-off")]);
  // Pressing the chip again lifts the event filter. If it stayed, the empty text below would speak
  // of the event and not of threads.
  await press("Event #101");
  await user.click(page.getByText("Threads"));
  await page.findByText("No thread events received yet. Switch to All to see everything.");

  // With ts at 0 the age equals `now` in seconds, so the four values lie at the edges of the
  // units. The null data leaves the thread without a subject, which brings out the fallback title.
  const step = parsePipelineEvent('{"event_type":"thread.failed","resource_type":"thread","data":null,"ts":0}')!;
  expect([4, 59, 60, 3600].map((seconds) => pipelineEventAge(step, seconds * 1000))).toEqual([
    "just now",
    "59s ago",
    "1m ago",
    "1h ago",
  ]);
  expect([pipelineEventTitle(step), parsePipelineEvent("{"), parsePipelineEvent("null")]).toEqual([
    "Email thread",
    null,
    null,
  ]);
});
