/*
 * Checks through the exhibitor's page that follow-ups are drafted per visitor, not per lead. Two
 * scanners of the same exhibitor each capture the same two visitors.
 */
import { expect, test } from "vitest";
import { salesOf } from "../../sales/ledger.ts";
import { signIn } from "../../test-client.ts";

test("a visitor whom two of an exhibitor's staff have met gets one email, and none after saying no to either", async () => {
  const { world, get, post } = signIn();
  const page = "links/organisation/demo-exhibitor";
  const { url } = (await post(`${page}/booth-staff`, { name: "Jo", email: "jo@fennel-audio.example" })).data;
  const scanners = ["links/desk/demo-booth", `links${new URL(url).pathname}`];
  const [first, second] = salesOf(world, "101").orders.map(({ tickets }) => tickets[0]!);
  const scan = async (code: string) => {
    const met = [];
    for (const scanner of scanners)
      met.push((await post(`${scanner}/lead-scanner/captures`, { code, request_key: code })).data.id);
    return met;
  };
  const followUps = async () =>
    (await get(page)).data.sections.find(({ key }: { key: string }) => key === "leads").data.follow_ups;
  // Drafts for the leads that are there already, so that the next call counts only the new
  // visitors.
  const before = (await post(`${page}/follow-ups`, {})).data.drafted;
  expect(before).toBeGreaterThan(0);
  await scan(first!.id);
  const [lead] = await scan(second!.id);
  // Four captures, but two visitors, so two drafts.
  expect((await post(`${page}/follow-ups`, {})).data.drafted).toBe(2);
  await post(`${page}/leads/${lead}/withdraw`);
  // Two drafts were added, and the withdrawn visitor's is no longer listed: before + 2 - 1.
  expect(await followUps()).toHaveLength(before + 1);
});
