/*
 * Shows a form in which acts are ticked, and hands their ids to onApply. The ticked ids drive the
 * rest: they set the count in the submit label, keep submitting disabled while there are none, and
 * pick the acts that ItemsAgain gets beside the package's items. Without acts a sentence replaces
 * the fields, and submitting stays disabled because nothing can be ticked.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { CheckboxGroupField } from "@/kit/form/fields";
import { useHireListsFormat } from "../useHireListsFormat";
import type { HireLine, HirePackage } from "./hire";
import { ItemsAgain } from "./ItemsAgain";
import type { HireActOption } from "./useHireActs";

interface ApplyHirePackageModalProps {
  pkg: HirePackage;
  acts: readonly HireActOption[];
  /**
   * Passed on to ItemsAgain only; neither the choice of acts nor the submit depends on them.
   */
  lines: readonly HireLine[];
  /**
   * Gets the ids of the ticked acts, not the acts themselves.
   */
  onApply: (actIds: string[]) => unknown;
  onClose: () => void;
}

/** Adds a package's items for the acts that are ticked. */
export function ApplyHirePackageModal({ pkg, acts, lines, onApply, onClose }: ApplyHirePackageModalProps) {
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
      {({ values: { actIds } }) =>
        acts.length ? (
          <>
            <CheckboxGroupField
              name="actIds"
              options={acts.map(({ id, name, type }) => ({
                value: id,
                label: [name, type].filter(Boolean).join(" · "),
              }))}
            />
            <ItemsAgain lines={lines} items={pkg.items} acts={acts.filter(({ id }) => actIds.includes(id))} />
          </>
        ) : (
          <p>{t("packages.noActs")}</p>
        )
      }
    </FormDialog>
  );
}
