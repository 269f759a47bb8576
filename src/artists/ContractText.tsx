import { ContractDocumentView } from "./contracts/ContractDocumentView";
import { ContractHtmlFrame } from "./contracts/ContractHtmlFrame";
import type { Contract } from "./contracts";

/** A contract's text, in whichever form the server has it. */
export function ContractText({ document, documentHtml: html }: Pick<Contract, "document" | "documentHtml">) {
  if (document?.clauses.length) return <ContractDocumentView document={document} />;
  return html ? <ContractHtmlFrame html={html} title={document?.title ?? ""} /> : null;
}
