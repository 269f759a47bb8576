import { expect, it } from "vitest";
import { signIn } from "../../test-client.ts";

it("expects whoever works without a pass at the meals of their shift", async () => {
  const { get, post } = signIn();
  const day = "2027-07-03";
  const { data: cook } = await post("event/105/crew", { name: "Kit Vane", role: "Bar" });
  const { data: shift } = await post("event/105/shifts", {
    department: "Bar",
    role: "Bar",
    headcount_needed: 1,
    starts_at: `${day} 12:00:00`,
    ends_at: `${day} 22:00:00`,
  });
  await post(`event/105/shifts/${shift.id}/places`, { people: [{ person_kind: "crew", person_id: cook.id }] });
  for (const [name, starts_time, ends_time] of [
    ["Lunch", "12:00", "14:00"],
    ["Dinner", "18:00", "19:00"],
  ])
    await post("event/105/meal-times", { event_day: day, name, starts_time, ends_time });
  const { days } = (await get(`event/105/meals/summary?day=${day}`)).data;
  expect(days).toContainEqual(expect.objectContaining({ day, expected: 2, waiting: 1 }));
});
