/*
 * Shows one API key and lets the user make or replace it, while the parent supplies the key, the
 * progress flags and the action. What is drawn follows a fixed order: a key comes first, then
 * loading, then a failed load, and only then the button for a first key. Replacing a key asks for
 * confirmation, making the first one doesn't.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { Spinner } from "@/kit/status/Spinner";
import { SecretValue } from "../settings/SecretValue";

interface ApiKeyCardProps {
  title: string;
  /**
   * Null, undefined and an empty text all count as having no key.
   */
  apiKey: string | null | undefined;
  isLoading: boolean;
  isGenerating: boolean;
  emptyDescription: string;
  usageDescription: string;
  regenerateConfirmDescription: string;
  generateLabel: string;
  regenerateLabel: string;
  /** Reports its own failure. */
  onGenerate: () => Promise<unknown>;
  /** Shown while nobody knows whether there is a key, which generating one would then replace without a warning. */
  loadFailure?: ReactNode;
  /**
   * Leaves out the frame, and with it the title.
   */
  noCard?: boolean;
}

export function ApiKeyCard({ title, apiKey, isLoading, isGenerating, loadFailure, noCard, ...props }: ApiKeyCardProps) {
  const { t } = useTranslation();
  const [isConfirming, setIsConfirming] = useState(false);
  // The dialog closes after success and failure alike. A rejection would pass through finally and
  // go unhandled, so onGenerate must not reject.
  const generate = () => void props.onGenerate().finally(() => setIsConfirming(false));

  function content(): ReactNode {
    // Asked before isLoading, so that a known key stays in view during loading.
    if (apiKey)
      return (
        <div className="tw:flex tw:gap-2 tw:max-sm:flex-col">
          <SecretValue value={apiKey} />
          <Button variant="tertiary" className="tw:shrink-0" onClick={() => setIsConfirming(true)}>
            {t("regenerate")}
          </Button>
          <ConfirmModal
            isOpen={isConfirming}
            tone="danger"
            title={props.regenerateLabel}
            confirmLabel={props.regenerateLabel}
            isLoading={isGenerating}
            onConfirm={generate}
            onClose={() => setIsConfirming(false)}
          >
            {props.regenerateConfirmDescription}
          </ConfirmModal>
        </div>
      );
    if (isLoading)
      return (
        <p className="tw:flex tw:h-9 tw:items-center tw:gap-2 tw:text-ink-soft">
          <Spinner /> {t("loading")}
        </p>
      );
    return (
      loadFailure || (
        <Button variant="tertiary" isLoading={isGenerating} onClick={generate}>
          {props.generateLabel}
        </Button>
      )
    );
  }

  // While loading or after a failure this is false, so the card doesn't claim that there is no
  // key.
  const description = apiKey ? props.usageDescription : !isLoading && !loadFailure && props.emptyDescription;
  return noCard ? (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {description && <p className="tw:text-sm tw:text-ink-soft">{description}</p>}
      <div>{content()}</div>
    </div>
  ) : (
    <Card icon="key" title={title} aria-label={title} subtitle={description}>
      {content()}
    </Card>
  );
}
