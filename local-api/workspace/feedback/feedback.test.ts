/*
 * Follows surveys from creation to results, through the API, the page that guests see and the
 * world's clock. Time never passes by itself in these steps: a test advances the clock to have a
 * survey sent, its comments read or its days run out. Changes to acts, stages or event dates are
 * made between scheduling and sending, to show what a waiting survey takes over. The last two
 * tests use a survey that already has answers.
 */
import { expect, test } from "vitest";
import { artists } from "../../artists/artists.ts";
import { stages } from "../../artists/stages.ts";
import { DAY } from "../../clock.ts";
import { messagesOf } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import { tasks } from "../tasks.ts";
import { surveys } from "./surveys.ts";

test("a survey goes out when it is due, is answered by its guests alone, and ends after its days", async () => {
  const { world, app, ...api } = signIn();
  const path = "event/107/feedback";
  // Door staff lack the right to create a survey, so the same request is refused for them and
  // succeeds for the signed-in user below.
  expect((await api.as(USERS.doorStaff).post(`${path}/surveys`, { audience: "attended" })).status).toBe(403);
  const survey = (await api.post(`${path}/surveys`, { audience: "attended" })).data;
  const { default_send_at_local: send_at_local } = (await api.get(path)).data;
  const to = (step: string, sent: object) => api.post(`${path}/surveys/${survey.id}/${step}`, sent);
  // 60 days is the most allowed, so 61 is just too many. The time is valid here, which makes the
  // days the only reason to refuse.
  expect((await to("schedule", { send_at_local, open_days: 61 })).body.code).toBe("open_days_invalid");
  expect((await to("schedule", { send_at_local: "2020-01-01 10:00", open_days: 3 })).body.code).toBe("send_at_invalid");
  await to("schedule", { send_at_local, open_days: 3 });

  // The estimate is taken before anything is sent and must equal the number of letters that go out
  // later.
  const { estimate } = (await api.get(`${path}/surveys/${survey.id}/estimate`)).data;
  const letters = () => messagesOf(world).all(({ subject }) => subject === "How was it?");
  expect(letters()).toEqual([]);
  world.clock.advance(2 * DAY);
  expect(letters()).toHaveLength(estimate);

  const link = letters()[0]!.link!.path;
  // Without values this is a GET that opens the page; with values it posts them as a form.
  const answer = async (values?: Record<string, string>) =>
    (await app.request(link, values && { method: "POST", body: new URLSearchParams(values) })).text();
  expect(await answer()).toContain("How was Harvest Supper?");
  // Both posts use the link of the same guest, so the second replaces the first. The results must
  // show one response, an average of 5 and only the later comment.
  await answer({ overall: "4", recommend: "9", improve: "More bars, the queue was long" });
  await answer({ overall: "5", recommend: "9", improve: "The queue" });
  // One hour, well over the minute after which the comments are read, so `updating` is false
  // again.
  world.clock.advance(DAY / 24);
  const results = (await api.get(`${path}/surveys/${survey.id}/results`)).data;
  // The score is null because a single recommendation is fewer than the five it takes.
  expect(results).toMatchObject({ responses: 1, sent: estimate, nps: null, updating: false });
  expect(results.questions[0]).toMatchObject({ average: 5, distribution: [0, 0, 0, 0, 1] });
  expect(results.themes).toMatchObject([{ count: 1, quotes: ["The queue"] }]);

  // The survey was open for 3 days, so the same link now leads to the closed page, until reopening
  // makes it work again.
  world.clock.advance(3 * DAY);
  expect(await answer()).toContain("This survey is closed");
  await to("reopen", { open_days: 7 });
  expect(await answer()).toContain("How was Harvest Supper?");
});

test("nobody is asked why they missed a show at which nobody was checked in", async () => {
  const { world, ...api } = signIn();
  const { id } = (await api.post("event/101/feedback/surveys", { audience: "missed" })).data;
  const { default_send_at_local: send_at_local } = (await api.get("event/101/feedback")).data;
  await api.post(`event/101/feedback/surveys/${id}/schedule`, { send_at_local, open_days: 3 });
  world.clock.advance(30 * DAY);
  // The survey does go through its sending, but with no recipients: without any check-ins, nobody
  // can be told apart as having missed the show.
  expect(surveys(world).find(id)).toMatchObject({ sent: 0 });
  expect(messagesOf(world).all(({ subject }) => subject === "Sorry we missed you")).toEqual([]);
});

test("a survey asks about the acts, stages and stands as they are when it goes out", async () => {
  const { world, ...api } = signIn();
  const { id } = (await api.post("event/101/feedback/surveys", { audience: "attended" })).data;
  const { default_send_at_local: send_at_local } = (await api.get("event/101/feedback")).data;
  await api.post(`event/101/feedback/surveys/${id}/schedule`, { send_at_local, open_days: 3 });
  // The act is removed and the stage renamed after scheduling. The questions must reflect both,
  // which shows that they are settled at sending and not when the survey was created.
  const [gone] = artists(world).all(({ eventId }) => eventId === "101");
  artists(world).remove(gone!.id);
  stages(world).find("1")!.name = "Great Hall";
  world.clock.advance(30 * DAY);
  const asked = JSON.stringify(surveys(world).find(id)!.questions);
  expect(asked).toContain("Great Hall");
  expect(asked).not.toContain(gone!.display_name);
  expect(asked).toContain("Ember & Ash Pizza");
  expect(asked).not.toContain("Mega Kebab");
});

test("a survey at the usual time goes out after the event's new end, one at a chosen time stays", async () => {
  const { world, ...api } = signIn();
  const { id } = (await api.post("event/101/feedback/surveys", { audience: "attended" })).data;
  const usual = async () => (await api.get("event/101/feedback")).data.default_send_at_local;
  const sendAt = () => surveys(world).find(id)!.send_at_local;
  const schedule = (send_at_local: string) =>
    api.post(`event/101/feedback/surveys/${id}/schedule`, { send_at_local, open_days: 3 });
  // Takes the dates as numbers, so that a test can add days to them, and sends the result in the
  // format of the API.
  const change = (dates: (event: { startDate: number; endDate: number }) => object) => {
    const { startDate, endDate } = world.events.find("101")!;
    return api.patch("events/101", dates({ startDate: fromApiTime(startDate), endDate: fromApiTime(endDate) }));
  };
  const first = await usual();
  await schedule(first);
  await change(({ endDate }) => ({ endDate: toApiTime(endDate + 2 * DAY) }));
  // Makes sure that the new end did move the usual time; otherwise the next check would pass even
  // if the survey had stayed where it was.
  expect(await usual()).not.toBe(first);
  expect(sendAt()).toBe(await usual());
  // It moves with the event once, not twice.
  await change(({ startDate, endDate }) => ({
    startDate: toApiTime(startDate + 7 * DAY),
    endDate: toApiTime(endDate + 7 * DAY),
  }));
  expect(sendAt()).toBe(await usual());
  // The same day at another hour. This relies on the usual time being 10:00: without that text in
  // it, nothing would be replaced and the survey would still be at the usual time.
  const chosen = (await usual()).replace("10:00", "18:00");
  await schedule(chosen);
  await change(({ endDate }) => ({ endDate: toApiTime(endDate + 2 * DAY) }));
  expect(sendAt()).toBe(chosen);
});

test("what guests missed becomes tasks of the next edition, once", async () => {
  const { world, ...api } = signIn();
  const results = async () => (await api.get("event/108/feedback/surveys/1/results")).data;
  const { next_time: offer } = await results();
  // Approval goes to the event of the next edition, not to the one the survey was about, and has
  // to name the version of the proposal that was offered.
  const { status } = await api.post(`event/${offer.event_id}/today/proposals/${offer.proposal_id}/approve`, {
    expected_version: offer.version,
  });
  expect(status).toBe(200);
  const planned = tasks(world).all(({ eventId, title }) => eventId === "105" && title.startsWith("Improve"));
  // Three is the most that one reading proposes, one task for each theme.
  expect(planned).toHaveLength(3);
  // Asking for the results again must not bring a new offer, as the survey remembers its proposal.
  expect((await results()).next_time).toBeNull();
});

test("the file of answers names people only when asked to", async () => {
  const api = signIn();
  const file = async (include_sensitive: boolean) => {
    const { ids } = (await api.get("event/108/feedback/surveys/1/answers/ids")).data;
    return (await api.post("event/108/workspace/exports", { list: "feedback_responses", ids, include_sensitive })).body;
  };
  // A dot doesn't match a line break, so both questions must stand in one line, in this order:
  // they are headings of columns.
  expect(await file(false)).toMatch(/How was Northlight Festival 11\?.*What should we improve/);
  // An @ stands for any email address in the file.
  expect(await file(false)).not.toContain("@");
  expect(await file(true)).toContain("@");
});
