/*
 * Lets the user pick the default commission for the current tenant. The form starts from the
 * current assignment, and a submit that leaves the choice unchanged sends nothing. Otherwise the
 * new choice is first put into words, fetching the structure's terms where needed, because the
 * confirmation quotes them. The save then asks for that confirmation and sends the choice with the
 * version the form holds. A newer copy met in a version conflict becomes form values through the
 * same function that made the initial ones.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { Part } from "@/kit/layout/Part";
import { CommissionHistoryList } from "./commission-blocks";
import { choiceBody, choiceOf } from "../commission-choice";
import { commissionErrorText } from "./commission-failures";
import { COMMISSION, commissionPath } from "../commission-paths";
import { structureQuery } from "./commission-queries";
import { CommissionAssignment } from "./commission-records";
import { StructureChoiceField } from "../CommissionChoiceField";
import { describeCommissionTerms } from "./describe-commission";
import { useTeamTenant } from "./useTeamTenant";

/**
 * The version travels with the choice, so a save can name the state of the assignment that the
 * form was filled from.
 */
const valuesOf = (assignment: CommissionAssignment) => ({ choice: choiceOf(assignment), version: assignment.version });
type Values = ReturnType<typeof valuesOf>;

export function DefaultCommissionDialog({ current, onClose }: { current: CommissionAssignment; onClose: () => void }) {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const cache = useQueryClient();
  // "Save mine instead" doesn't ask again about the same choice.
  const confirmed = useRef("");

  const save = useWrite({
    write({ choice, version }: Values & { terms: string }, attempt) {
      // Set before the request goes out, so a save that fails has already left its choice here.
      // Trying the same choice again then passes confirm without a question, while a different
      // choice asks anew.
      confirmed.current = choice;
      const body = { ...choiceBody(choice), expected_version: version };
      return apiClient.put(commissionPath(tenant, "default"), body, attempt);
    },
    confirm: ({ choice, terms }) =>
      choice === confirmed.current
        ? undefined
        : {
            title: t("confirm.defaultTitle"),
            message: t("confirm.defaultBody", { terms }),
            confirmLabel: t("defaultDialog.save"),
            cancelLabel: t("confirm.keepEditing"),
          },
    refreshes: { path: COMMISSION },
    success: t("defaultDialog.saved"),
    failure: commissionErrorText,
  });

  async function sentenceOf(choice: string): Promise<string> {
    // The form keeps mode and structure together in one string; choiceBody splits it the same way
    // here as for the request body, so the confirmed sentence and the saved value can't drift
    // apart.
    const { mode, structure_id: id } = choiceBody(choice);
    if (mode === "follow_brand") return t("defaultDialog.useBrand");
    // A choice without a structure id has no terms to fetch, so the description is made from
    // undefined.
    return describeCommissionTerms(id ? (await cache.fetchQuery(structureQuery(tenant, String(id)))).terms : undefined);
  }

  // The effective structure is the brand's only while this assignment follows the brand. With any
  // other mode the brand's terms aren't known here, and the option's label goes without them.
  const ofBrand = current.mode === "follow_brand" && current.effective.structure;
  const label = ofBrand
    ? t("defaultDialog.useBrandWith", { terms: describeCommissionTerms(ofBrand.terms) })
    : t("defaultDialog.useBrand");
  return (
    <FormDialog
      title={t("defaultDialog.title")}
      submitLabel={t("defaultDialog.save")}
      initialValues={valuesOf(current)}
      valuesOf={(copy) => valuesOf(parse(CommissionAssignment, copy))}
      conflictTexts={{
        message: t("errors.versionConflict"),
        keepMine: t("confirm.overwrite"),
        loadTheirs: t("confirm.reload"),
      }}
      draftName={false}
      onSubmit={async (values, { changes }) =>
        changes.choice && save({ ...values, terms: await sentenceOf(values.choice) })
      }
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("defaultCard.body")}</p>
      <StructureChoiceField
        name="choice"
        tenant={tenant}
        texts="defaultDialog"
        leading={tenant.scope === "event" ? [{ value: "follow_brand", label }] : []}
        known={current.structure}
      />
      {current.history.length > 0 && (
        <Part title={t("defaultDialog.history")}>
          <CommissionHistoryList history={current.history} />
        </Part>
      )}
      {save.dialog}
    </FormDialog>
  );
}
