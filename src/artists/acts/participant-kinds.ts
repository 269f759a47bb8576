export const PARTICIPANT_KINDS = ["artist", "filmmaker", "speaker", "special_guest"] as const;

const MAIN_KINDS: Record<string, string> = {
  conference: "speaker",
  convention: "special_guest",
  film_festival: "filmmaker",
};

/** As what most people take part in such an event. */
export const usualKind = ([main = ""]: readonly string[]): string => MAIN_KINDS[main] ?? "artist";
