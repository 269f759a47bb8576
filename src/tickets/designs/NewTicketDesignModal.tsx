/*
 * Asks for a starter, a name and whether the new design becomes the default, then creates it and
 * passes the result to `onCreated`. The starters are fetched once the dialog opens, and submitting
 * waits for them. A starter's name serves as the tile's title, as the placeholder and as the name
 * of a design left unnamed, so all three agree.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { LoadState } from "@/kit/status/LoadState";
import { createDesign, startersQuery, type TicketDesign } from "../ticket-design-service";
import { DesignSketch } from "./DesignSketch";

interface Props {
  brandId: string;
  isOpen: boolean;
  /** The brand has no design yet. */
  isFirst: boolean;
  onClose: () => void;
  /**
   * Receives the created design, whose id the caller needs to open it.
   */
  onCreated: (design: TicketDesign) => unknown;
}

export function NewTicketDesignModal({ brandId, isOpen, isFirst, onClose, onCreated }: Props) {
  const { t } = useTranslation("ticketDesigner");
  // The component is mounted while closed as well, so without `enabled` the starters would be
  // fetched by everybody who opens the library.
  const starters = useQuery({ ...startersQuery(brandId), enabled: isOpen });
  // "clean" is chosen before the starters have arrived, so the list needs a starter with that key
  // for a tile to show as selected.
  const initialValues = { starter: "clean", name: "", makeDefault: isFirst };
  // The translation comes first and the name sent with the starter is its fallback, so a starter
  // without a translation still has a name. The general default name applies when the key isn't in
  // the list, as it is while loading.
  function nameOf(key: string): string {
    const starter = starters.data?.find((each) => each.key === key);
    return starter ? t(`starters.${key}.name`, starter.name) : t("newDesign.defaultName");
  }
  const create = useWrite({
    // A name of spaces counts as none: with "classic" chosen, "  " is trimmed to "" and the design
    // is called "Classic" in English.
    write: (draft: typeof initialValues, attempt) =>
      createDesign(brandId, { ...draft, name: draft.name.trim() || nameOf(draft.starter) }, attempt),
    refreshes: { brandId },
    failure: t("newDesign.failed"),
    onSuccess: onCreated,
  });

  return (
    <FormDialog
      isOpen={isOpen}
      size="lg"
      title={t("newDesign.title")}
      initialValues={initialValues}
      submitLabel={t("newDesign.create")}
      isSubmitDisabled={!starters.data}
      onSubmit={create}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <p className="tw:text-ink-soft">{t("newDesign.intro")}</p>
          <LoadState of={starters} failedTitle={t("newDesign.loadFailed")}>
            {(all) => (
              <fieldset aria-label={t("newDesign.startFrom")} className="tw:grid tw:min-w-0 tw:gap-3 tw:sm:grid-cols-2">
                {all.map(({ key, description, document }) => (
                  <SelectableTile key={key} selected={key === values.starter} onClick={() => set("starter", key)}>
                    <span className="tw:flex tw:items-start tw:gap-3 tw:text-left">
                      <DesignSketch document={document} />
                      <span>
                        <span className="tw:block tw:font-semibold">{nameOf(key)}</span>{" "}
                        <span className="tw:text-sm tw:font-normal tw:text-ink-soft">
                          {t(`starters.${key}.description`, description)}
                        </span>
                      </span>
                    </span>
                  </SelectableTile>
                ))}
              </fieldset>
            )}
          </LoadState>
          <TextField
            name="name"
            label={t("newDesign.name")}
            hint={t("newDesign.nameHint")}
            maxLength={160}
            placeholder={nameOf(values.starter)}
          />
          <CheckboxField name="makeDefault" label={t("newDesign.makeDefault")} />
        </>
      )}
    </FormDialog>
  );
}
