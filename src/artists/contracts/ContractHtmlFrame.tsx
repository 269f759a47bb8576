/*
 * Shows a contract's HTML in a preview frame, as a page of its own: a charset and a small
 * stylesheet are put before the contract's markup.
 */
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { useContractsLabels } from "../useContractsLabels";

/**
 * Comes ahead of the contract's markup, so a style of equal weight in the contract itself wins.
 */
const STYLE = `body { margin: 0; padding: 24px; color: #1d2026; font: 15px/1.5 system-ui, sans-serif; overflow-wrap: anywhere }
h1 { margin: 0 0 8px; font-size: 20px } h2 { margin: 20px 0 4px; font-size: 15px } p { margin: 0 0 8px }`;

interface ContractHtmlFrameProps {
  html: string;
  /** The contract's. */
  title: string;
}

/** A contract that comes as HTML. */
export function ContractHtmlFrame({ html, title }: ContractHtmlFrameProps) {
  const { t } = useContractsLabels();
  return (
    <PreviewFrame
      title={t("document.frameTitle", { title })}
      html={`<!doctype html><meta charset="utf-8"><style>${STYLE}</style><body>${html}`}
      className="tw:min-h-60"
    />
  );
}
