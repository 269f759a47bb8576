/*
 * Lists variants that the parent holds, and lets the user delete them or copy the table as text.
 * The variants are first turned into rows of plain texts, which feed both the table body and the
 * copied text, so the two can't differ. Nothing is kept here: a deletion hands a new array to
 * `onChange`, and the row goes once the parent passes that array back.
 */
import { useTranslation } from "react-i18next";
import { toTabbedText } from "@/kit/table/copied-text";
import { CopyTableButton } from "@/kit/table/CopyTableButton";
import { RowButton } from "../form/RowButton";
import type { VariantValues } from "./add-on-values";

interface Props {
  variants: VariantValues[];
  onChange: (variants: VariantValues[]) => void;
}

/** Variants that aren't saved yet. */
export function VariantTable({ variants, onChange }: Props) {
  const { t } = useTranslation("events");
  if (!variants.length) return null;
  const heads = [t("common:name"), t("addons.stock")];
  // Rows keep the order and number of `variants`, because the delete button picks the variant by
  // its row index. The name is the React key, so names have to differ within the list.
  const rows = variants.map(({ name, stock, stockUnlimited }) => [
    name,
    stockUnlimited ? t("addons.unlimited") : stock,
  ]);
  return (
    <div className="tw:rounded-card tw:border tw:border-line">
      <table className="tw:w-full tw:text-left">
        <thead className="tw:text-sm tw:text-ink-soft">
          <tr>
            {heads.map((head) => (
              <th key={head} className="tw:px-3 tw:py-2 tw:font-medium">
                {head}
              </th>
            ))}
            <td className="tw:w-9">
              <CopyTableButton getText={() => toTabbedText([heads, ...rows])} />
            </td>
          </tr>
        </thead>
        <tbody>
          {rows.map(([name, stock], index) => (
            <tr key={name} className="tw:border-t tw:border-line">
              <td className="tw:px-3 tw:py-2 tw:wrap-anywhere">{name}</td>
              <td className="tw:px-3 tw:py-2 tw:tabular-nums">{stock}</td>
              <td>
                <RowButton
                  icon="trash"
                  label={t("addons.deleteNamed", { name })}
                  onClick={() => onChange(variants.toSpliced(index, 1))}
                />
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
