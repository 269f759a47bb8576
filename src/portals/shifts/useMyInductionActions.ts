import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";
import { showToast } from "@/kit/popups/toast";
import { myShiftsApi, myStaffDocumentsApi, type MyShiftsPage, type NewDocument } from "@/people/my-shifts-api";
import { volunteeringApi } from "@/people/volunteering-api";
import { lookAgainIfShown } from "../useLinkAction";
import { useLinkWrite } from "../page/useLinkWrite";

interface FoodNeeds {
  eventId: string;
  hasNone: boolean;
  note: string;
  version: number;
}

/**
 * What they have read, and are asked about. Once that is done, a try whose answer was lost can be repeated. Its address is
 * no part of it: a server may sign that anew at each reading.
 */
function briefingOf({ events }: MyShiftsPage, eventId: string) {
  const induction = events.find(({ id }) => id === eventId)?.induction;
  return induction?.done ? undefined : induction && [induction.briefing, induction.test?.questions];
}

/** What people at work show the team, and tell it about themselves. */
export function useMyInductionActions(token: string) {
  const { t, errorMessage } = useStaffDocumentsLabels();
  const shared = {
    link: myShiftsApi.view(token),
    readOthers: () => lookAgainIfShown(volunteeringApi.view(token)),
    failure: errorMessage,
  };
  return {
    addDocument: useLinkWrite({
      ...shared,
      write: (document: NewDocument, attempt) => myStaffDocumentsApi.addDocument(token, document, attempt),
      success: t("mine.toasts.documentAdded"),
    }),
    confirmInduction: useLinkWrite({
      ...shared,
      write: (eventId: string, attempt) => myStaffDocumentsApi.confirmInduction(token, eventId, attempt),
      goesBy: briefingOf,
      isDone: ({ events }, eventId) => !!events.find(({ id }) => id === eventId)?.induction?.done,
      success: t("mine.toasts.inductionDone"),
    }),
    takeTest: useLinkWrite({
      ...shared,
      write: ({ eventId, answers }: { eventId: string; answers: number[] }, attempt) =>
        myStaffDocumentsApi.takeTest(token, eventId, answers, attempt),
      goesBy: (page, { eventId }) => briefingOf(page, eventId),
      onSuccess(page) {
        // Where it isn't sent, the page itself shows it.
        if (!page?.testResult) return;
        const { passed, score, passMark: mark } = page.testResult;
        if (passed) showToast(t("mine.toasts.testPassed", { score }));
        else showToast(t("mine.toasts.testFailed", { score, mark }), "warning");
      },
    }),
    setDietary: useLinkWrite({
      ...shared,
      write: ({ eventId, hasNone, note, version }: FoodNeeds, attempt) =>
        myStaffDocumentsApi.setDietary(
          token,
          eventId,
          hasNone ? { no_needs: true } : { note: note.trim() },
          version,
          attempt,
        ),
      success: t("mine.toasts.foodSaved"),
    }),
  };
}
