import { expect, test } from "vitest";
import { artists } from "../artists/artists.ts";
import { programmingItems } from "../artists/programme.ts";
import { passes } from "../people/passes.ts";
import { signIn } from "../test-client.ts";

test("a downloaded list of passes says which are revoked, and one of acts when they now play", async () => {
  const { world, ...api } = signIn();
  const linesOf = async (list: string, id: string) => {
    const { body } = await api.post("event/101/workspace/exports", { list, ids: [id] });
    return String(body).split("\r\n");
  };
  passes(world).find("1")!.status = "revoked";
  const [headings, pass] = await linesOf("passes", "1");
  expect(headings).toContain("Status,Pass type,Group,Zones,Days");
  expect(pass).toContain("revoked,Crew");

  const booked = { performance_date: "2027-03-01", set_time: "20:00" };
  Object.assign(artists(world).find("1")!, booked);
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  Object.assign(set!, { start_at: "2027-03-02 00:30:00", end_at: "2027-03-02 01:15:00" });
  expect((await linesOf("talent_bookings", "1"))[1]).toContain("2027-03-02,00:30,45,");
});
