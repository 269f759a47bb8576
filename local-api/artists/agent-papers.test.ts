import { expect, it } from "vitest";
import { SECOND } from "../clock.ts";
import { signIn } from "../test-client.ts";
import { agentPapers } from "./agent-papers.ts";
import { documents, filingOf } from "./documents.ts";

it("sends an act's advance what its rider's newer version says", async () => {
  const { world, post, patch } = signIn();
  const [rider] = documents(world).all(({ title }) => title === "Juniper Vale rider.pdf");
  const form = new FormData();
  form.append("event_id", "101");
  form.append("file", new File(["Rider\nTowels: 12"], "Juniper Vale rider v2.txt"));
  const { data: newer } = await post("brand/10/documents/upload", form);
  const filing = filingOf(world, Number(rider!.id))!;
  await patch(`event/101/document-subjects/${filing.id}`, { replaced_by_document_id: newer.id });
  world.clock.advance(10 * SECOND);
  const riders = agentPapers(world).all(({ filename }) => filename.startsWith("Juniper Vale rider"));
  expect(riders).toMatchObject([{ filename: "Juniper Vale rider v2.txt", status: "confirmed", facts_state: "read" }]);
  expect(riders[0]!.text).toContain("Towels: 12");
});
