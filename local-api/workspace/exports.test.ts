/*
 * Checks the text of exported files by way of the API. The tests sign in, where needed alter rows
 * directly in the world's tables, ask for a file and look for pieces of its text. Lists are
 * downloaded in one request, while a scheduled export is first run and its file then fetched by
 * the id of that run.
 */
import { expect, test } from "vitest";
import { artists } from "../artists/artists.ts";
import { programmingItems } from "../artists/programme.ts";
import { cues } from "../people/cues.ts";
import { passes } from "../people/passes.ts";
import { signIn } from "../test-client.ts";

test("a downloaded list of passes says which are revoked, and one of acts when they now play", async () => {
  const { world, ...api } = signIn();
  // The file is split at its CRLF line ends, so index 0 holds the headings and index 1 the row of
  // the one id asked for.
  const linesOf = async (list: string, id: string) => {
    const { body } = await api.post("event/101/workspace/exports", { list, ids: [id] });
    return String(body).split("\r\n");
  };
  passes(world).find("1")!.status = "revoked";
  const [headings, pass] = await linesOf("passes", "1");
  expect(headings).toContain("Status,Pass type,Group,Zones,Days");
  expect(pass).toContain("revoked,Crew");

  // The booking says 1 March at 20:00, but the programme item of the same act runs on 2 March from
  // 00:30 to 01:15. The file must follow the item: its date, its start and a length of 45 minutes.
  const booked = { performance_date: "2027-03-01", set_time: "20:00" };
  Object.assign(artists(world).find("1")!, booked);
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  Object.assign(set!, { start_at: "2027-03-02 00:30:00", end_at: "2027-03-02 01:15:00" });
  expect((await linesOf("talent_bookings", "1"))[1]).toContain("2027-03-02,00:30,45,");
});

test("the run of show that is emailed has the date of what starts after midnight, and nothing that was skipped", async () => {
  const { world, ...api } = signIn();
  const [late, off] = cues(world).all(({ eventId, kind }) => eventId === "101" && kind === "set");
  // This cue belongs to 1 March yet starts on the 2nd, so its line must show both dates.
  Object.assign(late!, { day_date: "2027-03-01", starts_at: "2027-03-02 00:30:00", title: "Encore" });
  Object.assign(off!, { status: "skipped", title: "Called off" });
  const path = "event/101/scheduled-exports/runs";
  const { id } = (await api.post(path, { kind: "run_of_show" })).data;
  const { body } = await api.get(`${path}/${id}/file`);
  expect(body).toMatch(/^2027-03-01,2027-03-02 00:30,.*,Encore,/m);
  expect(body).not.toContain("Called off");
});

test("the advancing status that is emailed has each act, also one that nobody has begun with", async () => {
  const { world, ...api } = signIn();
  const acts = artists(world).all(({ eventId }) => eventId === "101");
  const path = "event/101/scheduled-exports/runs";
  const { id } = (await api.post(path, { kind: "advancing_status" })).data;
  const { body } = await api.get(`${path}/${id}/file`);
  for (const { display_name } of acts) expect(body).toContain(display_name);
});
