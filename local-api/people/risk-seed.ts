/*
 * Supplies the first rows of the risk register, for events 101 and 108. It is a function of the
 * world because review dates are worked out from each event when the rows are made. `risks.ts`
 * passes it to `workspaceTable` beside the default fields, and rows here leave out some of those.
 * The import of `riskFields` is for its type alone, since `risks.ts` imports this module in turn
 * and a real import would make a circle.
 */
import { seededDay } from "../seed.ts";
import { toApiDay } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { riskFields } from "./risks.ts";

/** The winter night's risks are in work; the festival's are closed. */
export const seedRisks: Seed<typeof riskFields & { source: string }> = (world) => {
  // The result has to be a day in the API's text form, because the tile compares review dates with
  // today as text.
  const day = (eventId: string, days: number) => toApiDay(seededDay(world, eventId, days));
  // Rows 3 and 4 have left "open", so the tile counts them as done, and without a review date they
  // can't fall overdue.
  return [
    {
      id: "1",
      eventId: "101",
      title: "The queue blocks the towpath",
      description: "Doors and the first act are only 30 minutes apart, and the towpath is narrow and unlit.",
      category: "crowd",
      likelihood: 4,
      impact: 4,
      owner_name: "Chioma Eze",
      review_date: day("101", -3),
      mitigations: ["Open doors 30 minutes earlier", "Two stewards with torches at the bridge"],
    },
    {
      id: "2",
      eventId: "101",
      title: "Ice on the loading ramp",
      category: "weather",
      likelihood: 3,
      impact: 3,
      owner_name: "Gareth Pugh-Lowe",
      review_date: day("101", -10),
      mitigations: ["Grit before every load-in"],
    },
    {
      id: "3",
      eventId: "101",
      title: "Power fails during a set",
      category: "technical",
      likelihood: 2,
      impact: 4,
      owner_name: "Lars Winther",
      status: "mitigated",
      mitigations: ["A generator stands by", "Emergency lights are tested on the day"],
    },
    {
      id: "4",
      eventId: "101",
      title: "Cloakroom queues at the end of the night",
      category: "welfare",
      likelihood: 5,
      impact: 1,
      status: "accepted",
      source: "orin",
    },
    {
      id: "5",
      eventId: "108",
      title: "Heavy rain floods the car park",
      category: "weather",
      likelihood: 3,
      impact: 3,
      owner_name: "Donna Marsh",
      review_date: day("108", -14),
      status: "closed",
      mitigations: ["Trackway on the lower field", "A second car park on call"],
    },
    {
      id: "6",
      eventId: "108",
      title: "Water runs short at the campsite",
      category: "welfare",
      likelihood: 2,
      impact: 4,
      owner_name: "Alice Fenn",
      status: "closed",
      mitigations: ["Two tankers in reserve"],
    },
  ];
};
