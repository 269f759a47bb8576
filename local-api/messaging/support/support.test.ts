/*
 * Drives the support routes through a signed-in test client against the seeded conversations. One
 * test follows a staff-only note through the answers and searches where it could slip out, the
 * other follows a fan's reply from the mailbox back to the team.
 */
import { expect, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { madeUpCustomer } from "../../sales/customers.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { supportThreads } from "./threads.ts";

const THREADS = "brand/10/support/threads";

test("a staff-only note is in no answer to the brand, and no search finds it", async () => {
  const api = signIn(USERS.owner);
  const answers = [
    await api.get(`${THREADS}/1`),
    await api.get(`${THREADS}/1/export`),
    await api.post(`${THREADS}/1/resume-notifications`, {}),
  ];
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  // The word stands only in the seeded "ksr_only" note of thread 1.
  expect(JSON.stringify(answers.map(({ body }) => body))).not.toContain("delaying");
  expect((await api.get(`${THREADS}?search=delaying`)).data).toMatchObject({ total: 0 });
  // Shows that the word can be found at all; without this, the 0 above would prove little.
  expect((await api.as(USERS.platformStaff).get(`${THREADS}?search=delaying`)).data).toMatchObject({ total: 1 });
  expect((await api.post(`${THREADS}/1/notes`, { content: "x", audience: "ksr_only" })).status).toBe(422);
  // Thread 1 belongs to brand 10, so brand 11 is told that it doesn't exist.
  expect((await api.get("brand/11/support/threads/1")).status).toBe(404);
});

test("the fan's answer from the mailbox reopens a resolved conversation, and the owner and the contact address hear of it", async () => {
  const api = signIn(USERS.owner);
  api.world.brands.change("10", { email: "boxoffice@lanternhall.example" });
  // Being public, this note goes out as the e-mail that is answered below.
  await api.post(`${THREADS}/1/notes`, { content: "Sent again", visibility: "public" });
  await api.post(`${THREADS}/1/mark-resolved`, {});
  const email = lastMessageTo(api.world, madeUpCustomer(1).email);
  await api.app.request(`/_outside/messages/${email?.id}/reply`, { method: "POST", body: "text=Still+nothing" });
  const thread = supportThreads(api.world).find("1");
  expect([thread?.status, thread?.notes.at(-1)?.content]).toEqual(["reopened", "Still nothing"]);
  for (const address of [USERS.owner.email, "boxoffice@lanternhall.example"])
    expect(lastMessageTo(api.world, address)).toMatchObject({
      text: "Still nothing",
      link: { path: "/brand/10/support-inbox/1" },
    });
});
