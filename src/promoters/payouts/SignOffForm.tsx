/*
 * Lets the user sign an event off or undo its sign-off, with the direction taken from the record's
 * present state. `signOffActions` turns the record into what is allowed, and the form and its two
 * halves each read their fields and messages from that. Submitting sends the input together with a
 * record version. A success goes into the query cache, which gives the drawer the new record,
 * while a conflict holds the input back until the user chooses between the other record and their
 * own entries.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { ConflictChoice } from "@/kernel/form/ConflictChoice";
import { useConflict } from "@/kernel/form/useConflict";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField } from "@/kit/form/fields";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { payoutErrorText } from "../commission/commission-failures";
import { COMMISSION } from "../commission-paths";
import { PayoutReasonField } from "./PayoutReasonField";
import { eventNameOf } from "./statement-records";
import { EventSignOff, signOffActions, type SignOffStatementRef } from "./sign-offs";

/**
 * The keys are the names of the fields below, so renaming one means renaming it in both places.
 * One set serves both directions; `write` picks the values that its direction needs.
 */
const NO_INPUT = { hasConfirmedEarly: false, reason: "", cancelStatements: false };
type Values = typeof NO_INPUT & { version: number };

/** Signs the event off or undoes that, whichever it allows. */
export function SignOffForm({ path, signOff }: { path: string; signOff: EventSignOff }) {
  const { t } = useTranslation("promoterCommission");
  const may = signOffActions(signOff);
  // This decides the request body, the texts and which permission is checked after a conflict, so
  // all of them speak of the same direction.
  const isUndo = signOff.state === "signed_off";
  const [cancelled, setCancelled] = useState<number | null>(null);
  const { queryKey } = recordQuery({ path, of: EventSignOff });
  const { conflict, hold } = useConflict(EventSignOff, queryKey);
  const save = useWrite({
    async write({ version, hasConfirmedEarly, reason, cancelStatements }: Values, attempt) {
      // The notice about cancelled statements belongs to the previous save and must not stand
      // beside a new attempt.
      setCancelled(null);
      // Only the fields of the chosen direction are sent: an undo carries the trimmed reason and
      // the choice about statements, a sign-off only the confirmation.
      const change = isUndo
        ? { state: "open", reason: reason.trim(), cancel_open_statements: cancelStatements }
        : { state: "signed_off", confirm_warnings: hasConfirmedEarly };
      return readAnswer(EventSignOff, await apiClient.put(path, { ...change, expected_version: version }, attempt));
    },
    onSuccess(saved) {
      // The key is the one the drawer reads from, so the new state arrives there at once and this
      // form turns to the opposite action.
      queryClient.setQueryData(queryKey, saved);
      // Kept outside the form values, so the notice survives the clearing after a submit. Zero
      // shows no notice.
      setCancelled(saved.cancellingStatements);
    },
    refreshes: { path: COMMISSION },
    success: t(isUndo ? "signOff.undone" : "signOff.markedReady", { event: eventNameOf(signOff) }),
    failure: payoutErrorText,
  });

  // The end of the form has three outcomes: a submit button if either action is allowed, the list
  // of blocking statements if approved ones lock the event, or else a note that nothing can be
  // changed. An open conflict disables the button until a choice is made.
  return (
    <Form
      initialValues={{ ...NO_INPUT, version: signOff.version }}
      draftName={false}
      clearsOnSubmit
      onSubmit={(values, { form, keepEditing }) =>
        save(values).catch((failure: unknown) => {
          // `hold` tells whether it took the failure as a conflict. Keeping one's own input is
          // offered only if the current record still allows the same action; it then swaps in the
          // current version, so the next submit is based on that record.
          const isHeld = hold(failure, (current) => ({
            loadTheirs: form.reset,
            keepMine: signOffActions(current)[isUndo ? "canUndo" : "canSignOff"]
              ? () => form.set("version", current.version)
              : undefined,
          }));
          // Other failures must go on to the form, or the submit would look like a success and
          // show no error.
          if (!isHeld) throw failure;
          // The catch has settled the promise, so without this call the form would treat the held
          // submit as done and clear the input.
          keepEditing();
        })
      }
    >
      {({ isSubmitting }) => (
        <>
          {!!cancelled && <Callout>{t("signOff.cancelling", { count: cancelled })}</Callout>}
          {conflict && (
            <ConflictChoice
              conflict={conflict}
              texts={{
                message: t("signOff.conflict"),
                loadTheirs: t("statements.cancel.reload"),
                keepMine: t("statements.cancel.keepEditing"),
              }}
            />
          )}
          {may.canSignOff && <SignOffAction signOff={signOff} disabled={isSubmitting || !!conflict} />}
          {may.canUndo && <UndoSignOffForm signOff={signOff} disabled={isSubmitting || !!conflict} />}
          {may.isLockedByApprovedStatements && (
            <Callout>
              <p>{t("errors.eventOnApprovedStatement")}</p>
              <SignOffStatementList statements={signOff.blockingStatements} total={may.blockingCount} />
            </Callout>
          )}
          <FormFailure />
          {may.canSignOff || may.canUndo ? (
            <SubmitButton variant={isUndo ? "secondary" : "primary"} disabled={!!conflict || may.undoNeedsBrandTeam}>
              {t(isUndo ? "signOff.undo" : "signOff.markReady")}
            </SubmitButton>
          ) : (
            !may.isLockedByApprovedStatements && <Callout>{t("signOff.cannotChange")}</Callout>
          )}
        </>
      )}
    </Form>
  );
}

interface ActionProps {
  signOff: EventSignOff;
  /**
   * True during a submit and while a conflict awaits the user's choice.
   */
  disabled: boolean;
}

/**
 * Asks for confirmation only when the record needs it. Without the checkbox `hasConfirmedEarly`
 * keeps its initial false, and that is what is sent.
 */
function SignOffAction({ signOff, disabled }: ActionProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "signOff" });
  return (
    <>
      <p>{t("explain")}</p>
      {signOffActions(signOff).needsWarningConfirmation && (
        <CheckboxField
          name="hasConfirmedEarly"
          label={t("confirmEarly")}
          required={t("confirmEarlyRequired")}
          disabled={disabled}
        />
      )}
    </>
  );
}

/**
 * Undoing takes a reason, and a second consent if it would cancel open statements. Where the
 * brand's team is needed, a note replaces that checkbox and the submit button above is disabled by
 * the same flag.
 */
function UndoSignOffForm({ signOff, disabled }: ActionProps) {
  const { t } = useTranslation("promoterCommission");
  const { undoCancelsStatements, undoNeedsBrandTeam, openCount } = signOffActions(signOff);
  return (
    <Part title={t("signOff.undoTitle")}>
      <p>{t("signOff.undoExplain")}</p>
      <PayoutReasonField texts="signOff" disabled={disabled} />
      {undoCancelsStatements && (
        <>
          <div>
            <p>{t("signOff.openStatements", { count: openCount })}</p>
            <SignOffStatementList statements={signOff.openStatements} total={openCount} />
          </div>
          {undoNeedsBrandTeam ? (
            <Callout>{t("errors.statementHasOtherEvents")}</Callout>
          ) : (
            <CheckboxField
              name="cancelStatements"
              label={t("signOff.cancelStatements")}
              required={t("signOff.cancelStatementsRequired")}
              disabled={disabled}
            />
          )}
        </>
      )}
    </Part>
  );
}

/**
 * `statements` may hold fewer entries than `total`. With 10 entries and a total of 12, a last item
 * says that there are 2 more. With no entries it renders nothing, whatever the total.
 */
function SignOffStatementList({ statements, total }: { statements: SignOffStatementRef[]; total: number }) {
  const { t } = useTranslation("promoterCommission");
  if (!statements.length) return null;
  return (
    <ul className="tw:list-disc tw:pl-5">
      {statements.map(({ id, customerName }) => (
        <li key={id}>{customerName || t("bankDetails.unnamed")}</li>
      ))}
      {total > statements.length && <li>{t("signOff.andMore", { count: total - statements.length })}</li>}
    </ul>
  );
}
