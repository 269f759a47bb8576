/*
 * Edits the form's `routing`: a destination, an advance where the destination is "collaborator",
 * and for each detail the name of the question that supplies it. Without a destination the whole
 * value is null. What the event offers is loaded first; a 404 counts as routing not being
 * available and shows a notice, while other failures are left to `LoadState`. The questions to
 * pick from come from the form's current values, so edits made to them elsewhere in the editor
 * count at once.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { Field, FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { routingOptionsQuery, type FormValues, type Routing } from "../customer-form";
import { hasPlainAnswer } from "../questions";
import { ROUTED_DETAILS } from "../routed-details";

export function RoutingFields({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventForms", { keyPrefix: "routing" });
  const offer = useQuery(routingOptionsQuery(eventId));
  const { routing, fields } = useForm<FormValues>().values;
  // Takes the form's own list alone: questions inside a repeat section aren't looked up.
  const questions = fields.filter(hasPlainAnswer).map(({ name, label }) => ({ value: name, label }));
  // A routing may still name a question that was removed since, so a name counts only while its
  // question is there.
  const isAsked = (name: string) => questions.some(({ value }) => value === name);
  // "none" stands for a routing of null, which the select can't hold as a value.
  const targets = ["none", ...Object.keys(ROUTED_DETAILS)].map((value) => ({ value, label: t(`targets.${value}`) }));

  /** A detail keeps its question, or takes the one of its own name. */
  function routedTo(destination: string): Routing | null {
    // If "email" was supplied by a question named "contact", it stays with "contact" under the new
    // destination as well. If it had none, "email" itself is tried. For a destination without an
    // entry, such as "none", there are no pairs and the result is null.
    const pairs = ROUTED_DETAILS[destination]?.map((detail) => [detail, routing?.details[detail] ?? detail] as const);
    // Pairs whose question isn't in the form are dropped, which leaves that detail open. The
    // advance is emptied on each choice of a destination and has to be picked again.
    return pairs
      ? { destination, advanceId: "", details: Object.fromEntries(pairs.filter(([, name]) => isAsked(name))) }
      : null;
  }

  // The first detail of a destination is the required one. Its `check` also refuses a name that is
  // filled in but whose question is gone; the other details may be cleared.
  return (
    <Card title={t("title")} data-walkthrough="event-forms-routing" contentClassName="tw:flex tw:flex-col tw:gap-4">
      {failureStatus(offer.error) === 404 ? (
        <Callout iconName="info">{t("notAvailable")}</Callout>
      ) : (
        <LoadState of={offer} failedTitle={t("loadError")} loading={<LoadingPanel rows={1} label={t("loading")} />}>
          {({ isEnabled, advances }) => (
            <>
              <Field<Routing | null> name="routing" label={t("destination")} hint={t("destinationHint")}>
                {({ id, set }) => (
                  <Select
                    id={id}
                    options={targets}
                    value={targets.find(({ value }) => value === (routing?.destination ?? "none")) ?? null}
                    onChange={(target) => set(routedTo(target?.value ?? "none"))}
                  />
                )}
              </Field>
              {routing && !isEnabled && <Callout iconName="warning">{t("opsweaveOff")}</Callout>}
              {routing?.destination === "collaborator" && (
                <SelectField
                  name="routing.advanceId"
                  label={t("advance")}
                  hint={!advances.length && t("noAdvances")}
                  options={advances.map(({ id, name }) => ({ value: id, label: name }))}
                  required
                />
              )}
              {routing && (
                <>
                  <FieldRow>
                    {ROUTED_DETAILS[routing.destination]?.map((detail, place) => (
                      <SelectField
                        key={detail}
                        name={`routing.details.${detail}`}
                        label={t(`details.${detail}`)}
                        placeholder={t("notAsked")}
                        options={questions}
                        isClearable={place > 0}
                        required={place === 0 && t("detailRequired")}
                        check={(name) => place === 0 && !isAsked(name) && t("detailRequired")}
                      />
                    ))}
                  </FieldRow>
                  <p className="tw:text-sm tw:text-ink-soft">{t("notesHint")}</p>
                </>
              )}
            </>
          )}
        </LoadState>
      )}
    </Card>
  );
}
