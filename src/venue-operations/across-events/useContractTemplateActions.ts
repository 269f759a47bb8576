/*
 * Builds the three writes on a brand's contract templates: adding a starter, updating a template
 * and removing one. They spread one shared plan, so each refreshes the same path and words its
 * failures alike. What differs is the request, the success text and, for a removal, the
 * confirmation that names the template.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { contractTemplatesPath, updateTemplate, type ContractTemplate } from "./contracts";

/** The brand's usual terms for contracts. */
export function useContractTemplateActions(brandId: string) {
  const { t } = useTranslation("eventContracts");
  const path = contractTemplatesPath(brandId);
  // Spread first in each write, so a key set after it would win over the shared one.
  const plan = {
    refreshes: { path },
    failure: {
      version_conflict: t("errors.version_conflict"),
      403: t("errors.forbidden"),
      404: t("errors.not_found"),
      422: t("errors.invalid"),
      otherwise: t("errors.general"),
    },
  };
  return {
    addStarter: useWrite({
      ...plan,
      write: (starter: string, attempt) => apiClient.post(path, { starter }, attempt),
      success: t("hub.added"),
    }),
    update: useWrite({
      ...plan,
      write: (template: Omit<ContractTemplate, "kind">, attempt) => updateTemplate(brandId, template, attempt),
      success: t("drawer.saved"),
    }),
    remove: useWrite({
      ...plan,
      write: ({ id }: ContractTemplate, attempt) => apiClient.delete(`${path}/${id}`, attempt),
      success: t("hub.removed"),
      confirm: ({ name }) => ({
        title: t("hub.removeTitle"),
        message: t("hub.removeBody", { name }),
        confirmLabel: t("hub.removeConfirm"),
        tone: "danger",
      }),
    }),
  };
}
