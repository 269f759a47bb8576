/*
 * Turns a row-list schema into an editor: the schema supplies the columns, the texts and the row
 * limit, while the surrounding form holds the rows. Each cell is a DefinedField bound to a path
 * made of list name, row index and field key, such as tiers.0.price. Rows carry no id of their
 * own, so their index identifies them.
 */
import { useTranslation } from "react-i18next";
import { Field } from "@/kit/form/Field";
import { DefinedField } from "../../fields/DefinedField";
import { EditableRows } from "../../fields/EditableRows";
import type { Row, RowListSchema } from "../../page/row-lists";
import type { Site } from "../../sites/site-records";

interface SectionRowsProps {
  name: string;
  schema: RowListSchema;
  brandId: string;
  site: Site;
}

/**
 * The prefix is cut only at the start: "fields.price" becomes "price", while "price" stays as it
 * is.
 */
const bareKey = (key: string) => key.replace(/^fields\./, "");

/** The list of rows that a section shows, such as its price tiers. */
export function SectionRows({ name, schema, brandId, site }: SectionRowsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.blockEditor" });
  // A schema without maxRows sets no limit.
  const { fields, maxRows = Infinity } = schema;
  // The first text column names the rows; a schema without one leaves this undefined, and the rows
  // are numbered instead.
  const titleField = fields.find(({ type }) => type === "text");
  // A missing or empty title falls back to the row label and a number counted from 1, so the
  // untitled row at index 1 ends in 2.
  const nameOf = (row: Row, index: number) =>
    String((titleField && row[titleField.key]) || `${t(schema.rowLabelKey)} ${index + 1}`);
  return (
    <Field<Row[]> name={name} label={t(schema.titleKey)}>
      {({ value, set }) => {
        // The form may hold no value for the list yet, which counts as no rows.
        const rows = value ?? [];
        return (
          <div className="tw:flex tw:flex-col tw:gap-2">
            {rows.length === 0 && <p className="tw:text-sm tw:text-ink-soft">{t(schema.emptyKey)}</p>}
            <EditableRows
              rows={rows}
              idOf={(_, index) => index}
              nameOf={nameOf}
              isEmpty={(row) => Object.keys(row).length === 0}
              newRow={() => ({})}
              maxRows={maxRows}
              addLabel={t(schema.addKey)}
              removeLabel={t("removeRow")}
              onChange={set}
            >
              {(_, index) =>
                fields.map((field) => (
                  <DefinedField
                    key={field.key}
                    name={`${name}.${index}.${field.key}`}
                    field={{ type: field.type, labelKey: bareKey(field.labelKey) }}
                    placeholder={field.placeholderKey && t(field.placeholderKey)}
                    brandId={brandId}
                    site={site}
                  />
                ))
              }
            </EditableRows>
          </div>
        );
      }}
    </Field>
  );
}
