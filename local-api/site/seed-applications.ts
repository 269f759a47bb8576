import { slugOf } from "../names.ts";
import type { Seed } from "../workspace/collection.ts";
import type { applicationFields } from "./applications.ts";

const IDEAS: [kind: string, title: string, abstract: string][] = [
  ["act", "", "A four-piece from the estuary: fiddle, squeezebox, drum machine and one very tall singer."],
  ["talk", "How a quay became a stage", "The dockers' hall, told through the people who danced in it."],
  ["workshop", "Build a lantern that floats", "Paper, wax and a little physics. Everybody launches theirs at dusk."],
  ["act", "", "Harp and loop pedal, slowly, in the dark. Forty minutes without a gap."],
  ["panel", "Who is the night for?", "A night mayor, a nurse and a bar owner on sharing one town after ten."],
  ["talk", "Quiet sound systems", "What twelve months of measuring neighbours' bedrooms has taught us."],
];
const PEOPLE =
  "Orla Finch, Tobias Rook, Amina Sayed, Wren Calloway, Idris Vaughan, Lotte Brandt, Caleb Osei, Freya Lund, Mateo Silva, Nell Ashby";

/** Thirty, so that reviewers see more than one slice. */
export const seedApplications: Seed<typeof applicationFields> = () =>
  Array.from({ length: 30 }, (_, index) => {
    const [kind, title, abstract] = IDEAS[index % IDEAS.length]!;
    const person_name = PEOPLE.split(", ")[index % 10]!;
    const round = Math.floor(index / IDEAS.length);
    return {
      id: String(index + 1),
      eventId: "101",
      kind,
      title: title && round ? `${title}, part ${round + 1}` : title,
      abstract,
      person_name,
      person_email: `${slugOf(person_name)}@apply.example`,
      status: [1, 4].includes(index) ? "in_review" : "submitted",
      requested_duration_minutes: kind === "act" ? 40 : 30,
      level: kind === "act" ? null : "everyone",
      links: kind === "act" ? [`https://${slugOf(person_name)}.example/listen`] : [],
      answers: [{ question: "Have you been on a stage here before?", answer: index % 3 ? "No" : "Yes, once" }],
    };
  });
