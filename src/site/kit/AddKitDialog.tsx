/*
 * Holds the two forms for kit: one that adds it and one that edits an item. When adding, the
 * chosen kind decides which fields are drawn and whether `save` goes through the collection's
 * `add` or through `addBulk`. When editing, the kind can't be changed, and whether the item has a
 * tag decides which fields appear.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { kitItems, type KitItem } from "./kit-items";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { useKitActions } from "./kit";
import { KitFields } from "./KitFields";

/**
 * Holds the fields of all three kinds at once, so a submit also carries keys that the chosen kind
 * doesn't show, and `save` has to sort them out.
 */
const NOTHING = {
  kind: "one" as "one" | "pool" | "many",
  name: "",
  tag: "",
  quantity: null as number | null,
  tagPrefix: "",
  firstNumber: 1 as number | null,
  ownership: "own",
  departmentId: "",
  notes: "",
};

/** Adds one thing with a tag, a batch without tags, or up to 500 things whose tags are numbered. */
export function AddKitDialog({ onClose }: { onClose: () => void }) {
  const { t } = useLostPropertyLabels();
  const { addBulk } = useKitActions(useWorkspace().eventId);
  const { add } = useCollection(kitItems);

  async function save({ kind, name, tag, quantity, tagPrefix, firstNumber, ...more }: typeof NOTHING) {
    // `more` is what the kinds share: ownership, department and notes. Notes of nothing but spaces
    // become null.
    const shared = { ...more, name: name.trim(), notes: more.notes.trim() || null };
    // Tags aren't spelled out here; the count, prefix and first number go instead. The hint in the
    // form works out the range: prefix "R-", first number 5 and quantity 3 show R-5 to R-7. The
    // `!` marks rely on both number fields being required.
    if (kind === "many")
      return addBulk({ ...shared, count: quantity!, firstNumber: firstNumber!, tagPrefix: tagPrefix.trim() });
    // One tagged thing counts as 1 whatever the quantity field held: 20 typed for a pool before
    // switching to "one" is dropped. A pool is sent without a `tag` key.
    return add(kind === "one" ? { ...shared, tag: tag.trim(), quantity: 1 } : { ...shared, quantity: quantity! });
  }

  return (
    <FormDialog
      title={t("addKit.title")}
      submitLabel={t("actions.add")}
      initialValues={NOTHING}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values: { kind, quantity, firstNumber, tagPrefix } }) => (
        <>
          <RadioField
            name="kind"
            options={(["one", "pool", "many"] as const).map((value) => ({ value, label: t(`addKit.${value}`) }))}
          />
          <TextField name="name" label={t("addKit.name")} required={t("errors.codes.name_required")} isFirst />
          {kind === "one" && <TextField name="tag" label={t("addKit.tag")} required={t("addKit.tagRequired")} />}
          {kind !== "one" && (
            <NumberField
              name="quantity"
              label={t("addKit.quantity")}
              min={1}
              max={kind === "many" ? 500 : undefined}
              required={t(kind === "many" ? "errors.codes.invalid_bulk_count" : "addKit.quantityRequired")}
            />
          )}
          {kind === "many" && (
            <FieldRow>
              <TextField name="tagPrefix" label={t("addKit.tagPrefix")} placeholder="R-" />
              <NumberField
                name="firstNumber"
                label={t("addKit.firstNumber")}
                required={t("errors.codes.invalid_bulk_start")}
                hint={
                  quantity && firstNumber !== null
                    ? t("addKit.tagRange", {
                        first: `${tagPrefix.trim()}${firstNumber}`,
                        last: `${tagPrefix.trim()}${firstNumber + quantity - 1}`,
                      })
                    : undefined
                }
              />
            </FieldRow>
          )}
          <KitFields />
        </>
      )}
    </FormDialog>
  );
}

/**
 * An item with a tag offers its tag but no quantity. One without may not go below what is handed
 * out: with 3 out, 2 is refused and 3 passes, as `check` then gives false instead of a message.
 */
export function EditKitDialog({ item, onClose }: { item: KitItem; onClose: () => void }) {
  const { t } = useLostPropertyLabels();
  const form = useCollection(kitItems).formOf(item);
  // `form` is spread first, so the title and `onClose` given here win over its own.
  return (
    <FormDialog {...form} title={t("drawer.edit")} onClose={onClose}>
      <TextField name="name" label={t("addKit.name")} required={t("errors.codes.name_required")} />
      {item.tag ? (
        <TextField name="tag" label={t("addKit.tag")} required={t("addKit.tagRequired")} />
      ) : (
        <NumberField
          name="quantity"
          label={t("addKit.quantity")}
          min={1}
          required={t("addKit.quantityRequired")}
          check={(quantity) => quantity < item.out && t("errors.codes.quantity_below_out")}
        />
      )}
      <KitFields withCondition />
    </FormDialog>
  );
}
