import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { useContractsLabels } from "../useContractsLabels";
import { missingDetails } from "./contract-steps";

/** What a draft's text still asks for, such as a fee that nobody has entered. */
export function MissingDetails({ clauses }: { clauses?: { body: string }[] }) {
  const { t, placeholder } = useContractsLabels();
  const missing = missingDetails(clauses);
  if (!missing.length) return null;
  return (
    <Callout iconName="warning">{t("drawer.missing", { details: missing.map(placeholder).join(comma()) })}</Callout>
  );
}
