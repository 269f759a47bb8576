import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { describeSectionFailure } from "./describe-failure";

/** A section's texts, with those of its catalogue's `errors` for what the server refuses. */
export function useSectionLabels(namespace: string) {
  const { t } = useTranslation(namespace);
  const format = useFormat();
  return { t, format, errorMessage: (failure: unknown) => describeSectionFailure(namespace, failure) };
}
