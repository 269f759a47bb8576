/*
 * Lets the user choose among the templates that the caller passes in. If there are none and
 * `useRunsVenue` allows it, the only option opens the brand's contracts page in a new tab. Opening
 * the empty list again refetches the sources, so a template added meanwhile can turn up.
 */
import { useQuery } from "@tanstack/react-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import type { FieldProps } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useRunsVenue } from "@/venue-operations/useRunsVenue";
import { useContractsLabels } from "../useContractsLabels";
import { contractSourcesQuery, type ContractSources } from "./contract-sources";

type ContractTemplateFieldProps = Omit<FieldProps<string>, "name"> & { templates: ContractSources["templates"] };

/** The template that a contract starts from. A brand that has none for it yet gets to where they are added. */
export function ContractTemplateField({ templates, ...frame }: ContractTemplateFieldProps) {
  const { t } = useContractsLabels();
  const { id: eventId, owner } = useOpenEvent();
  // Uses the same query as the dialog that supplies `templates`, so what a refetch brings comes
  // back through the props.
  const { refetch } = useQuery(contractSourcesQuery(eventId));
  const toTemplates = {
    value: "new-template",
    label: t("hub.addStarter"),
    // A new tab keeps the half-filled form open in this one.
    onPress: () => void open(`/brand/${owner.id}/event-operations/contracts`, "_blank", "noopener,noreferrer"),
  };
  const mayAdd = useRunsVenue(owner.id);
  return (
    <SelectField
      {...frame}
      name="templateId"
      required
      options={
        !templates.length && mayAdd ? [toTemplates] : templates.map(({ id: value, name: label }) => ({ value, label }))
      }
      noOptionsMessage={t("hub.templatesEmptyTitle")}
      onOpenChange={(isOpen) => isOpen && !templates.length && void refetch()}
    />
  );
}
