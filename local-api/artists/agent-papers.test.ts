import { expect, it } from "vitest";
import { SECOND } from "../clock.ts";
import { signIn } from "../test-client.ts";
import { agentPapers } from "./agent-papers.ts";
import { tasks } from "../workspace/tasks.ts";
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

it("gives an act that is taken off and booked again its files and tasks back", async () => {
  const { world, ...client } = signIn();
  await client.delete("event/101/talent-bookings/4");
  const { data: again } = await client.post("event/101/talent-bookings", { display_name: "Mira Solberg" });
  const { acts } = (await client.get("event/101/paperwork")).data;
  const papers = acts.find((act: { talent_booking_id: number }) => act.talent_booking_id === again.id).papers;
  expect(papers.length).toBeGreaterThan(0);
  const [contract] = documents(world).all(({ title }) => title === "Mira Solberg contract.pdf");
  const filing = { subject_ref: String(again.id), section_key: "finance" };
  expect(filingOf(world, Number(contract!.id))).toMatchObject(filing);
  expect(tasks(world).all(({ subject_id }) => subject_id === String(again.id))).toHaveLength(1);
});

it("has a file replace nothing of an act that it no longer stands with", async () => {
  const { world, post } = signIn();
  const [rider, other] = ["Mira Solberg rider.pdf", "Juniper Vale rider.pdf"].map(
    (name) => agentPapers(world).all(({ filename }) => filename === name)[0]!,
  );
  const [own, wrong] = [rider!.talent_booking_id, other!.talent_booking_id];
  const replacedAt = async (talent_booking_id: number | null) => {
    await post(`event/101/paperwork/papers/${rider!.id}/confirm`, { kind: rider!.kind, talent_booking_id });
    return rider!.previous?.filename;
  };
  expect([await replacedAt(wrong), await replacedAt(own)]).toEqual(["Juniper Vale rider.pdf", undefined]);
});
