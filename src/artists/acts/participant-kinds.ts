export const PARTICIPANT_KINDS = ["artist", "filmmaker", "speaker", "special_guest"] as const;

const MAIN_KINDS: Record<string, string> = {
  conference: "speaker",
  convention: "special_guest",
  film_festival: "filmmaker",
};

/** As what most people take part in such an event. A business event that is also a conference is one. */
export const usualKind = (verticals: readonly string[]): string =>
  MAIN_KINDS[verticals.find((each) => each !== "business_general") ?? ""] ?? "artist";
