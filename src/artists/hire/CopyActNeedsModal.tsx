/*
 * Asks for two acts, one to copy from and one to copy to, and passes their ids to onCopy. The
 * first choice shapes the second: its act is taken out of the options for the target, and a target
 * equal to it is cleared in the same patch. ItemsAgain gets the lines that the first act needs and
 * the target act, so it follows both choices.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { Field } from "@/kit/form/Field";
import { useHireListsFormat } from "../useHireListsFormat";
import { HireActSelect } from "./HireActSelect";
import type { HireLine } from "./hire";
import { ItemsAgain } from "./ItemsAgain";
import type { HireActOption } from "./useHireActs";

interface CopyActNeedsModalProps {
  /**
   * Offered in full as the source; as the target, without the act chosen as the source.
   */
  acts: readonly HireActOption[];
  /** Of the list whose items are copied. */
  lines: readonly HireLine[];
  /**
   * Both ids are set and differ, since submitting is disabled until they do; the non-null
   * assertions on submit rest on that.
   */
  onCopy: (from: string, to: string) => unknown;
  onClose: () => void;
}

/** Gives one act what another one needs. */
export function CopyActNeedsModal({ acts, lines, onCopy, onClose }: CopyActNeedsModalProps) {
  const { t } = useHireListsFormat();
  return (
    <FormDialog
      size="sm"
      title={t("packages.copyTitle")}
      submitLabel={t("packages.copy")}
      cancelLabel={t("actions.cancel")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ from: null as string | null, to: null as string | null }}
      isSubmitDisabled={({ from, to }) => !from || !to || from === to}
      onSubmit={({ from, to }) => onCopy(from!, to!)}
      onClose={onClose}
    >
      {({ values: { from, to }, patch }) => (
        <>
          <Field<string | null> name="from" id="hire-copy-from" label={t("packages.copyFrom")}>
            {({ id, value }) => (
              <HireActSelect
                id={id}
                acts={acts}
                allowNone={false}
                value={value}
                onChange={(act) => patch({ from: act, to: to === act ? null : to })}
              />
            )}
          </Field>
          <Field<string | null> name="to" id="hire-copy-to" label={t("packages.copyTo")}>
            {({ id, value, set }) => (
              <HireActSelect
                id={id}
                acts={acts.filter((act) => act.id !== from)}
                allowNone={false}
                value={value}
                onChange={set}
              />
            )}
          </Field>
          <ItemsAgain
            lines={lines}
            items={lines.filter(({ needs }) => needs.some(({ act }) => act && act.id === from))}
            acts={acts.filter(({ id }) => id === to)}
          />
        </>
      )}
    </FormDialog>
  );
}
