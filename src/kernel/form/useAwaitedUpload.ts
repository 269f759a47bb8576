import { useContext, useEffect } from "react";
import { useTranslation } from "react-i18next";
import { FormExtrasContext, useField } from "@/kit/form/useForm";

/** While a field's file is on its way, its form can't be saved, and asks before it is left. */
export function useAwaitedUpload(name: string, isUploading: boolean | undefined): void {
  const { t } = useTranslation();
  const { holdUpload } = useContext(FormExtrasContext) ?? {};
  useField(name, () => isUploading && t("form.stillUploading"));
  useEffect(() => (isUploading ? holdUpload?.() : undefined), [isUploading, holdUpload]);
}
