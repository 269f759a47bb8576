/*
 * Edits the `clauses` list of the form around it, so it must stand inside one. `RowsField` passes
 * each row's path as `at`, from which the two inputs build their names. A row's `key` is set when
 * it is added, and no input here changes it.
 */
import { useTranslation } from "react-i18next";
import { TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";

/** The clauses of a contract, or of a template for contracts. */
export function ClausesField() {
  const { t } = useTranslation("eventContracts", { keyPrefix: "drawer" });
  return (
    <RowsField
      name="clauses"
      min={1}
      newRow={() => ({ key: `clause_${Date.now().toString(36)}`, title: "", body: "" })}
      addLabel={t("addClause")}
      removeLabel={() => t("removeClause")}
    >
      {(at) => (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <TextField name={`${at}.title`} label={t("clauseTitle")} />
          <TextAreaField name={`${at}.body`} label={t("clauseBody")} required />
        </div>
      )}
    </RowsField>
  );
}
