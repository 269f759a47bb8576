import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { FieldValueType } from "@/workspace/field-records";
import { formatFieldValue, readableKey } from "./field-formats";

/** The names of fields, and their values as text. */
export function useFieldWords() {
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  return {
    /** Its own label, else the known name of the key. */
    fieldLabel: (key: string, label?: string) => label || t(`fields.names.${key}`, { defaultValue: readableKey(key) }),
    valueText: (value: unknown, type: FieldValueType, isExact = false) =>
      formatFieldValue(value, type, { format, isExact, yesNo: (is) => t(is ? "common:yes" : "common:no") }),
  };
}
