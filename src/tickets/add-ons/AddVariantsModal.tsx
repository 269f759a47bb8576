/*
 * Gathers new variants in a small form of its own. The form holds the variant being typed and the
 * list `added` so far. Both the add button and Enter submit with the intent "add", which moves the
 * typed variant to the list and leaves the dialog open. A submit without that intent hands the
 * whole list to `onApply`.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { validateVariant } from "./add-on-validation";
import { BLANK_VARIANT, type VariantValues } from "./add-on-values";
import { StockField } from "./StockField";
import { VariantTable } from "./VariantTable";

interface Props {
  /** The variants that the add-on has already. */
  existing: readonly { name: string }[];
  onApply: (variants: VariantValues[]) => void;
  onClose: () => void;
}

/** Collects variants one after another, and hands them over together. */
export function AddVariantsModal({ existing, onApply, onClose }: Props) {
  const { t } = useTranslation("events");
  // An empty name passes once the list has an entry, so the list can be applied without typing one
  // more. Anything typed is checked against the host's variants and those added here.
  return (
    <FormDialog<VariantValues & { added: VariantValues[] }>
      title={t("addons.addVariant")}
      submitLabel={t("common:apply")}
      draftName={false}
      initialValues={{ ...BLANK_VARIANT, added: [] }}
      validate={({ added, ...typed }) =>
        typed.name.trim() || !added.length ? validateVariant(typed, [...existing, ...added], t) : undefined
      }
      isSubmitDisabled={({ added, name }) => !added.length && !name.trim()}
      onSubmit={({ added, ...typed }, { intent, keepEditing, form }) => {
        // A variant that was typed but not added yet isn't dropped.
        const all = typed.name.trim() ? [...added, typed] : added;
        // The typed variant is part of `all` on both ways: with S and M in the list and L typed,
        // applying hands over all three.
        if (intent !== "add") return onApply(all);
        keepEditing();
        // The list grows and the fields become blank in one patch, so the same variant can't stay
        // typed and be added again.
        form.patch({ ...BLANK_VARIANT, added: all });
        return form.forgetErrors();
      }}
      onClose={onClose}
    >
      {({ values: { added }, set, submit }) => (
        <>
          {/* Each addition brings the keyboard back to the name, and Enter adds what is typed. */}
          <div
            role="presentation"
            key={added.length}
            onKeyDown={(event) => {
              // Enter is left alone on buttons, and while an input method is composing, where it
              // only confirms the characters.
              if (event.key !== "Enter" || isComposingKey(event) || !(event.target instanceof HTMLInputElement)) return;
              // Otherwise the browser would submit the form by its own rule, without the intent to
              // add.
              event.preventDefault();
              submit("add");
            }}
          >
            <FieldRow>
              <TextField
                name="name"
                label={t("common:name")}
                placeholder={t("addons.variantPlaceholder")}
                required={!added.length}
                isFirst
              />
              <StockField />
            </FieldRow>
          </div>
          <Button
            variant="tertiary"
            fitContent
            startIcon={<Icon name="plus" size={14} />}
            onClick={() => submit("add")}
          >
            {t("common:add")}
          </Button>
          <VariantTable variants={added} onChange={(variants) => set("added", variants)} />
        </>
      )}
    </FormDialog>
  );
}
