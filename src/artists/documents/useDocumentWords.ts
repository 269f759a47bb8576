import { useTranslation } from "react-i18next";
import { EM_MODULES, type EmModule } from "@/workspace/modules";

/** The names of kinds and modules. */
export function useDocumentWords() {
  const { t } = useTranslation("eventManagement");
  const kindLabel = (kind: string) => t([`documentKinds.${kind}`, "documentKinds.other"]);
  const moduleLabel = (module?: EmModule) => (module ? t(`modules.${module}`) : t("documents.noModule"));
  return {
    kindLabel,
    moduleLabel,
    /** For a select, with "No module" first. */
    moduleOptions: [undefined, ...EM_MODULES].map((module) => ({ value: module ?? "", label: moduleLabel(module) })),
  };
}
