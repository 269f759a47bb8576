import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxGroupField } from "@/kit/form/fields";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HirePackage } from "./hire";
import type { HireActOption } from "./useHireActs";

interface ApplyHirePackageModalProps {
  pkg: HirePackage;
  acts: readonly HireActOption[];
  onApply: (actIds: string[]) => unknown;
  onClose: () => void;
}

/** Adds a package's items for the acts that are ticked. */
export function ApplyHirePackageModal({ pkg, acts, onApply, onClose }: ApplyHirePackageModalProps) {
  const { t } = useHireListsFormat();
  return (
    <FormDialog
      title={t("packages.applyTitle", { name: pkg.name })}
      submitLabel={({ actIds }) => t("packages.applyTo", { count: actIds.length })}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ actIds: [] as string[] }}
      isSubmitDisabled={({ actIds }) => !actIds.length}
      onSubmit={({ actIds }) => onApply(actIds)}
      onClose={onClose}
    >
      {acts.length ? (
        <CheckboxGroupField
          name="actIds"
          options={acts.map(({ id, name, type }) => ({ value: id, label: [name, type].filter(Boolean).join(" · ") }))}
        />
      ) : (
        <p>{t("packages.noActs")}</p>
      )}
    </FormDialog>
  );
}
