/*
 * Checks which step paperworkNextStep picks and which files newestPapers leaves out. The builders
 * fill in neutral defaults, so each case names only what decides its outcome. The cases follow the
 * order of the rules, and several add something that a later rule would pick.
 */
import { expect, test } from "vitest";
import { newestPapers, paperworkNextStep, type ActAtStep } from "./next-step";

/**
 * The fifth argument is the id of the replaced file. It becomes a filename because versions are
 * linked by name: "a" turns into "a.pdf", just what paper("a", …) is called.
 */
const paper = (id: string, kind: string, status = "confirmed", revisionNo = 1, replaces?: string) => ({
  id,
  filename: `${id}.pdf`,
  kind,
  suggestedKind: null,
  status,
  revisionNo,
  previous: replaces ? { filename: `${replaces}.pdf`, changed: [] } : null,
});
/**
 * With these defaults alone the step would be "done"; the spread comes last so that a case can
 * override them.
 */
const act = (more: Partial<ActAtStep>): ActAtStep => ({
  papers: [],
  offer: null,
  advanceAnswersWaiting: 0,
  offerDifferences: [],
  checklist: {},
  ...more,
});
const offer = (status: string, answer?: string) => ({
  id: "1",
  status,
  replySuggestion: answer ? { answer, quote: "" } : null,
});

// The last entry is the file that the step is about; without it the result must carry no paperId.
// In the "countersign" case the contract comes second in the list and still wins, because kinds
// are tried before positions.
test.each<[string, Partial<ActAtStep>, string?]>([
  ["record_answer", { offer: offer("sent", "accepted"), papers: [paper("a", "contract", "found")] }],
  ["check_files", { papers: [paper("a", "contract"), paper("b", "invoice", "found")] }, "b"],
  ["countersign", { papers: [paper("a", "invoice"), paper("b", "contract")] }, "b"],
  ["add_invoice", { papers: [paper("a", "tech_rider"), paper("b", "invoice")] }, "b"],
  ["send_rider", { papers: [paper("a", "hospitality_rider")], advanceAnswersWaiting: 2 }, "a"],
  ["check_advance", { papers: [paper("a", "tech_rider", "applied")], advanceAnswersWaiting: 2 }],
  ["use_offer_terms", { offerDifferences: [{}], offer: offer("accepted") }],
  ["wait_for_answer", { offer: offer("countered"), checklist: { contract: "waiting" } }],
  ["wait_for_files", { offer: offer("accepted"), checklist: { contract: "waiting" } }],
  ["done", { papers: [paper("a", "contract", "dismissed")], checklist: { contract: "applied" } }],
  // A later version counts in place of the first one, whatever that waited for.
  ["done", { papers: [paper("a", "contract", "found"), paper("b", "contract", "applied", 2, "a")] }],
])("the next step is %s for %o", (step, given, paperId) =>
  expect(paperworkNextStep(act(given))).toEqual(paperId ? { step, paperId } : { step }),
);

// All three are invoices, but the later one names deposit.pdf as its predecessor. So the deposit
// drops out and the balance, also at revision 1, stays.
test("a later version replaces its own file only, and none that was set aside does", () => {
  const deposit = paper("deposit", "invoice");
  const balance = paper("balance", "invoice");
  const later = paper("later", "invoice", "found", 2, "deposit");
  expect(newestPapers([deposit, balance, later])).toEqual([balance, later]);
  expect(newestPapers([deposit, { ...later, status: "dismissed" }])).toContain(deposit);
});
