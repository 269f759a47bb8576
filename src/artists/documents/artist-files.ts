/** Whom a file is about, as its name has it. */
interface ArtistNameGuess {
  name: string;
  /** From 0 to 1. */
  confidence: number;
  /** Why it is uncertain. */
  reason?: string;
}

/**
 * Guesses below this are left for a person to assign. The scores of 0.2 and 0.4 fall short of it,
 * 0.85 and 0.92 pass.
 */
const SURE = 0.5;

/**
 * Words that end the artist's part of a file name. They must be in lower case, since the pieces
 * are lowered before the lookup; splitting on whitespace lets the list run over several lines.
 */
const DOCUMENT_WORDS = new Set(
  `contract agreement rider riders tech technical hospitality catering invoice budget stage plot floor plan permit
  insurance coi setlist guest guestlist press release marketing receipt proposal manifest travel schedule itinerary
  advance input deposit performance signed countersigned unsigned final draft copy scan new old updated`.split(/\s+/),
);
/**
 * Matches whole pieces such as "v2", "rev.3", "(1)" or "2024", so a name that merely begins with a
 * "v" isn't cut.
 */
const VERSION = /^(v|ver|rev|version)\.?\d*$|^\(\d+\)$|^20\d\d$/i;

/**
 * Keeps the pieces before the first document word or version mark. "Juniper_Vale-contract_v2.pdf"
 * splits into Juniper, Vale, contract and v2; the mark is found at 2, which leaves "Juniper Vale"
 * with 0.92.
 */
export function inferArtistName(fileName: string): ArtistNameGuess {
  const base = fileName.replace(/\.[^.]+$/, "");
  const pieces = base.split(/[_\s-]+/).filter(Boolean);
  const end = pieces.findIndex((piece) => DOCUMENT_WORDS.has(piece.toLowerCase()) || VERSION.test(piece));
  const kept = end < 0 ? pieces : pieces.slice(0, end);
  if (!kept.length)
    return {
      name: base,
      confidence: 0.2,
      reason: "Filename has no artist-name tokens — only doctype / version markers.",
    };
  const name = kept.join(" ");
  if (name.length < 3) return { name, confidence: 0.4, reason: "Inferred name is too short to match confidently." };
  return { name, confidence: kept.length > 1 ? 0.92 : 0.85 };
}

/** One spelling for "Orchid & Iron", "ORCHID_AND_IRON" and "Orchïd Iron". */
export const artistKey = (name: string): string =>
  name
    .normalize("NFD")
    .toLowerCase()
    .replaceAll(/\p{M}/gu, "")
    .replaceAll(/\b(and|the)\b/g, "")
    .replaceAll(/[^\p{L}\p{N}]/gu, "");

/**
 * Files whose names yield the same artistKey. The name shown is the spelling of the first one.
 */
interface Cluster {
  inferredName: string;
  /** Their places in the list. */
  fileIndexes: number[];
}

/** Sorts files that came together by the artists in their names. */
export function clusterFilesByArtist(files: readonly { name: string }[]) {
  const clusters = new Map<string, Cluster>();
  const unassigned: (Omit<ArtistNameGuess, "name"> & { fileIndex: number; inferredName: string })[] = [];
  for (const [fileIndex, file] of files.entries()) {
    const { name: inferredName, ...guess } = inferArtistName(file.name);
    // A name can reduce to nothing: "The The" loses both words in artistKey. The file's index then
    // makes a key of its own, so that unrelated files don't fall into one cluster.
    const key = artistKey(inferredName) || `unknown_${fileIndex}`;
    const cluster = clusters.get(key) ?? { inferredName, fileIndexes: [] };
    if (guess.confidence < SURE) unassigned.push({ fileIndex, inferredName, ...guess });
    else clusters.set(key, { ...cluster, fileIndexes: [...cluster.fileIndexes, fileIndex] });
  }
  return { clusters: [...clusters.values()], unassigned };
}
