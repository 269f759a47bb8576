import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { SortableList } from "@/kit/drag/SortableList";
import { Field } from "@/kit/form/Field";
import { Icon } from "@/kit/icons/Icon";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { DefinedField } from "../../fields/DefinedField";
import type { Row, RowListSchema } from "../../page/row-lists";
import type { Site } from "../../site-records";

interface SectionRowsProps {
  name: string;
  schema: RowListSchema;
  brandId: string;
  site: Site;
}

const bareKey = (key: string) => key.replace(/^fields\./, "");

/** The list of rows that a section shows, such as its price tiers. */
export function SectionRows({ name, schema, brandId, site }: SectionRowsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.blockEditor" });
  const { fields, maxRows = Infinity } = schema;
  const titleField = fields.find(({ type }) => type === "text");
  const nameOf = (row: Row, index: number) =>
    String((titleField && row[titleField.key]) || `${t(schema.rowLabelKey)} ${index + 1}`);
  return (
    <Field<Row[]> name={name} label={t(schema.titleKey)}>
      {({ value, set }) => {
        const rows = value ?? [];
        return (
          <div className="tw:flex tw:flex-col tw:gap-2">
            {rows.length === 0 && <p className="tw:m-0 tw:text-sm tw:text-ink-soft">{t(schema.emptyKey)}</p>}
            <SortableList
              items={rows}
              getItemId={(_, index) => index}
              getItemLabel={(row) => nameOf(row, rows.indexOf(row))}
              onReorder={set}
              renderItem={(row, { index, handle }) => (
                <div className="tw:flex tw:items-start tw:gap-1 tw:[&>:first-child]:mt-2.5">
                  {handle}
                  <DisclosurePanel
                    className="tw:grow"
                    title={<span className="tw:line-clamp-1 tw:wrap-anywhere">{nameOf(row, index)}</span>}
                    defaultOpen={Object.keys(row).length === 0}
                  >
                    <div className="tw:flex tw:flex-col tw:gap-3">
                      {fields.map((field) => (
                        <DefinedField
                          key={field.key}
                          name={`${name}.${index}.${field.key}`}
                          field={{ type: field.type, labelKey: bareKey(field.labelKey) }}
                          placeholder={field.placeholderKey && t(field.placeholderKey)}
                          brandId={brandId}
                          site={site}
                        />
                      ))}
                      <Button
                        variant="secondary"
                        size="sm"
                        fitContent
                        startIcon={<Icon name="trash" size={14} />}
                        onClick={() => set(rows.toSpliced(index, 1))}
                      >
                        {t("removeRow")}
                      </Button>
                    </div>
                  </DisclosurePanel>
                </div>
              )}
            />
            <Button
              variant="tertiary"
              size="sm"
              fitContent
              disabled={rows.length >= maxRows}
              startIcon={<Icon name="plus" size={14} />}
              onClick={() => set([...rows, {}])}
            >
              {t(schema.addKey)}
            </Button>
          </div>
        );
      }}
    </Field>
  );
}
