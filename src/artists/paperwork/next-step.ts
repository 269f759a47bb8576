/*
 * Finds the one thing to do next for an act by trying rules in a fixed order, where the first
 * match wins. Replaced files are taken out first, so an old version can't ask for attention any
 * more. Recorded answers and unchecked files come before confirmed files, and waiting comes last.
 * Everything is worked out from the arguments, with no state kept.
 */
import type { PaperworkAct, PaperworkPaper } from "./papers";

type Paper = Pick<PaperworkPaper, "id" | "filename" | "kind" | "suggestedKind" | "status" | "revisionNo" | "previous">;
export type ActAtStep = Pick<PaperworkAct, "offer" | "advanceAnswersWaiting" | "checklist"> & {
  papers: Paper[];
  offerDifferences: unknown[];
};

/**
 * A confirmed kind goes before the guess, so a new file with only a guess can still be matched to
 * a confirmed earlier version.
 */
const kindOf = ({ kind, suggestedKind }: Paper) => kind ?? suggestedKind;

/** Without the files that a later version has replaced. */
export const newestPapers = <Each extends Paper>(papers: Each[]): Each[] =>
  papers.filter(
    (paper) =>
      !papers.some(
        (other) =>
          other.status !== "dismissed" &&
          other.revisionNo > paper.revisionNo &&
          kindOf(other) === kindOf(paper) &&
          (!other.previous || other.revisionNo > paper.revisionNo + 1 || other.previous.filename === paper.filename),
      ),
  );

/**
 * The order is the priority among confirmed files: a contract is handled before an invoice,
 * wherever they stand in the list. The kind "other" matches none.
 */
const BY_KIND = [
  ["countersign", /^contract$/],
  ["add_invoice", /^invoice$/],
  ["send_rider", /^(tech|hospitality)_rider$/],
] as const;

type Step =
  | "record_answer"
  | "check_files"
  | (typeof BY_KIND)[number][0]
  | "check_advance"
  | "use_offer_terms"
  | "wait_for_answer"
  | "wait_for_files"
  | "done";

/** The one thing to do next for an act, and the file that it is about. */
export function paperworkNextStep(act: ActAtStep): { step: Step; paperId?: string } {
  // Revision 4 replaces revision 2 of the same kind whatever its predecessor is called, being more
  // than one ahead. Revision 3 replaces it only if it names that file, or names none.
  const papers = newestPapers(act.papers);
  if (act.offer?.replySuggestion) return { step: "record_answer" };
  const found = papers.find(({ status }) => status === "found");
  if (found) return { step: "check_files", paperId: found.id };
  for (const [step, kind] of BY_KIND) {
    // The guess isn't used here, and a missing kind becomes "", which none of the patterns match.
    const paper = papers.find((each) => each.status === "confirmed" && kind.test(each.kind ?? ""));
    if (paper) return { step, paperId: paper.id };
  }
  if (act.advanceAnswersWaiting > 0) return { step: "check_advance" };
  if (act.offerDifferences.length) return { step: "use_offer_terms" };
  if (/^(sent|countered)$/.test(act.offer?.status ?? "")) return { step: "wait_for_answer" };
  if (Object.values(act.checklist).includes("waiting")) return { step: "wait_for_files" };
  return { step: "done" };
}
