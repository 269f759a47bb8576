export interface Paper {
  id: number;
  label: string;
  filename: string | null;
  status: "missing" | "received" | "checked";
  expires_on: string | null;
  expiry_source: "orin" | "user" | null;
}

/** What every trader of that kind has to show. */
export const wantedPapers = (kind: string): string[] => [
  "Public liability insurance",
  ...(kind === "food" || kind === "drink" ? ["Food hygiene certificate"] : []),
];

/** What a trader has sent, and what is still missing. */
export function paperworkOf({ id, kind, paperwork }: { id: string; kind: string; paperwork: Paper[] }): Paper[] {
  const missing = wantedPapers(kind).filter((wanted) => !paperwork.some(({ label }) => label === wanted));
  return [
    ...paperwork,
    ...missing.map((label, at): Paper => {
      const newId = Number(id) * 1000 + paperwork.length + at;
      return { id: newId, label, filename: null, status: "missing", expires_on: null, expiry_source: null };
    }),
  ];
}
