/*
 * Asks the server for suggested risks and adds the ones left ticked to the event's list. The small
 * form starts a draft request, whose answer is kept in local state and shown as a list of
 * checkboxes. Nothing is stored until the second request sends the kept suggestions as one batch,
 * after which the risks are refreshed and the dialog closes. A new draft replaces the suggestions
 * on show.
 */
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { list, readAnswer, record } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField } from "@/kit/form/fields";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { NotedCell } from "@/kit/table/NotedCell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { risks, SuggestedRisk } from "./risks";
import { RiskScore } from "./RiskScore";

/**
 * The draft answers with an object around the list, whereas the batch answers with the bare list,
 * hence two shapes for the same kind of item.
 */
const Draft = record({ risks: list(SuggestedRisk) });
const Added = list(SuggestedRisk);

interface DraftRequest {
  setting: string;
  /**
   * Null while the user has given no number, which is also how the form starts.
   */
  capacity: number | null;
}

/** Risks that the assistant suggests for the event, of which the user keeps those that apply. */
export function DraftRisksDialog({ onClose }: { onClose: () => void }) {
  const { t, errorMessage } = useStaffingLabels();
  const { eventId } = useWorkspace();
  const path = `event/${eventId}/risks`;
  // Holds what was refused rather than what was kept, so every suggestion starts ticked without
  // any setup. Membership goes by object identity: the objects of a new draft are not in the set,
  // and so they start ticked too.
  const [unticked, setUnticked] = useState<ReadonlySet<SuggestedRisk>>(new Set());
  // Undefined until a first draft has arrived, which differs from an empty list: only the latter
  // shows that there was nothing to suggest.
  const [suggested, setSuggested] = useState<SuggestedRisk[]>();
  // Has no `refreshes`, because a draft changes nothing in the stored list.
  const draft = useWrite({
    write: async (request: DraftRequest) => readAnswer(Draft, await apiClient.post(`${path}/draft`, request)),
    onSuccess: (answer) => setSuggested(answer.risks),
    failure: errorMessage,
  });
  const add = useWrite({
    write: async (kept: SuggestedRisk[], attempt) =>
      readAnswer(Added, await apiClient.post(`${path}/batch`, { source: "orin", risks: kept.map(toBody) }, attempt)),
    refreshes: { path },
    // Counts what the server says it added, which need not equal the number that was sent.
    success: (added) => t("risks.toasts.addedMany", { count: added.length }),
    failure: errorMessage,
    onSuccess: onClose,
  });
  // Worked out on each render from the two states, so it can't drift from the checkboxes. With
  // five suggestions and two unticked, the button offers to add three, and with none left it is
  // disabled.
  const kept = (suggested ?? []).filter((risk) => !unticked.has(risk));

  // A reason without a count is worded with 0, and a code that has no text becomes an empty string
  // instead of showing its key.
  const reasonsOf = ({ reasons }: SuggestedRisk) =>
    reasons.map(({ code, count }) => t(`risks.reasons.${code}`, { count: count ?? 0, defaultValue: "" }));

  function toggle(risk: SuggestedRisk, isKept: boolean) {
    // React skips the render when a state setter gets the same object, so the change goes into a
    // copy of the set.
    const next = new Set(unticked);
    if (isKept) next.delete(risk);
    else next.add(risk);
    setUnticked(next);
  }

  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("risks.draft.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          {!!suggested?.length && (
            <Button
              disabled={!kept.length || draft.isPending}
              data-confirms
              isLoading={add.isPending}
              onClick={() => add.start(kept)}
            >
              {t("risks.draft.add", { count: kept.length })}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-5">
        <Form<DraftRequest>
          aria-label={t("risks.draft.title")}
          draftName={false}
          initialValues={{ setting: "unknown", capacity: null }}
          onSubmit={draft}
        >
          <FieldRow>
            <SelectField
              name="setting"
              label={t("risks.draft.setting")}
              options={["indoor", "outdoor", "mixed", "unknown"].map((value) => ({
                value,
                label: t(`risks.draft.${value}`),
              }))}
            />
            <NumberField name="capacity" label={t("risks.draft.capacity")} min={1} />
          </FieldRow>
          <SubmitButton variant={suggested ? "tertiary" : "primary"}>
            {t(suggested ? "risks.draft.redraft" : "risks.askOrin")}
          </SubmitButton>
        </Form>
        {draft.isPending && <LoadingPanel title={t("risks.draft.loading")} />}
        {suggested && !draft.isPending && !suggested.length && (
          <EmptyState title={t("risks.draft.nothingTitle")} description={t("risks.draft.nothingBody")} />
        )}
        {suggested && !draft.isPending && suggested.length > 0 && (
          <>
            <p className="tw:text-ink-soft">{t("risks.draft.explainer")}</p>
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {suggested.map((risk) => (
                <li key={risk.title} className="tw:flex tw:items-start tw:justify-between tw:gap-3 tw:py-3">
                  <TwCheckbox
                    label={<NotedCell notes={reasonsOf(risk)}>{risk.title}</NotedCell>}
                    checked={!unticked.has(risk)}
                    onChange={({ target }) => toggle(risk, target.checked)}
                  />
                  <RiskScore risk={risk} />
                </li>
              ))}
            </ul>
          </>
        )}
      </div>
    </BaseModal>
  );
}

/**
 * A suggestion lacks fields that a full risk has, so they are filled with blanks, an open status
 * and version 0 before the shared `toBody` turns it into a request body. The reasons are only for
 * reading in this dialog and are taken off first.
 */
const toBody = ({ reasons: _, ...risk }: SuggestedRisk) =>
  risks.toBody({ ...risk, id: "", ownerName: "", reviewDate: "", status: "open", source: "orin", version: 0 });
