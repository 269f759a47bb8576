import { DAY, HOUR } from "../clock.ts";
import { slugOf } from "../names.ts";
import { toIso } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { applicationFields, OrinReading } from "./applications.ts";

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

const readingOf = (kind: string, abstract: string, score: number) => ({
  status: "ready",
  score,
  summary: abstract.split(/(?<=[.!?])\s/)[0]!,
  reasons: [
    score > 3 ? "Little else in your programme is like it" : "You have three like it already",
    kind === "act" ? "It fits before the headliner" : "It fits a slot of 30 minutes",
  ],
});

/** Thirty, so that reviewers see more than one slice. Orin hasn't read the last ones yet. */
export const seedApplications: Seed<typeof applicationFields & { orin: OrinReading | null }> = (world) =>
  Array.from({ length: 30 }, (_, index) => {
    const [kind, title, abstract] = IDEAS[index % IDEAS.length]!;
    const speaker_name = PEOPLE.split(", ")[index % 10]!;
    const round = Math.floor(index / IDEAS.length);
    return {
      id: String(index + 1),
      eventId: "101",
      kind,
      title: title && round ? `${title}, part ${round + 1}` : title,
      abstract,
      speaker_name,
      speaker_email: `${slugOf(speaker_name)}@apply.example`,
      created_at: toIso(+world.startedAt - (index / 2) * DAY - (index % 5) * HOUR),
      orin: index > 3 ? readingOf(kind, abstract, 2 + ((index * 3) % 4)) : null,
      status: [1, 4].includes(index) ? "in_review" : "submitted",
      requested_duration_minutes: kind === "act" ? 40 : 30,
      level: kind === "act" ? null : "everyone",
      speaker_links:
        kind === "act" ? { music: `https://${slugOf(speaker_name)}.example/listen` } : ({} as Record<string, string>),
      answers: [{ question: "Have you been on a stage here before?", answer: index % 3 ? "No" : "Yes, once" }],
    };
  });
