import { expect, it } from "vitest";
import { World } from "../world.ts";
import { takePaper } from "./agent-papers.ts";

it.each([
  ["Invoice 2041.pdf", "Invoice_2041_v2 (1).pdf", "Invoice 2041.pdf"],
  ["Invoice 2041.pdf", "Invoice 2057.pdf", undefined],
  ["Счёт аванс.pdf", "Счёт остаток.pdf", undefined],
])("after the invoice %j, %j is a new version of %j", (first, second, earlier) => {
  const world = new World();
  const take = (filename: string) =>
    takePaper(world, {
      eventId: "101",
      talent_booking_id: 6,
      filename,
      kind: "invoice",
      text: "Invoice",
      digest: filename,
      file_url: "",
    });
  take(first);
  const paper = take(second);
  world.clock.advance(5000);
  expect(paper.previous?.filename).toBe(earlier);
});
