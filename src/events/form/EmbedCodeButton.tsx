/*
 * Renders one icon in one of two roles. With embed access and an event id in the address it is a
 * link to that event's embeds page; if either is lacking, it copies a snippet built from the slug
 * and the configured API consumer.
 */
import { Code } from "lucide-react";
import { useReducer } from "react";
import { useTranslation } from "react-i18next";
import { Link, useMatch } from "react-router";
import { appConfig } from "@/kernel/config";
import { Clipboard } from "@/kit/actions/Clipboard";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { useEmbedAccess } from "@/websites/useEmbedAccess";
import { embedSnippet } from "./embed-snippet";

/** Leads to the event's embeds; those who may not manage them copy a plain snippet instead. */
export function EmbedCodeButton({ slug = "", copyTooltip }: { slug?: string; copyTooltip: string }) {
  const { t } = useTranslation("eventEmbeds");
  const { hasAccess } = useEmbedAccess();
  // Undefined outside the event pages, in which case even a user with access gets the copy button.
  const eventId = useMatch("/event/:id/*")?.params.id;
  // The count itself is never read. Raising it after a copy forces a render, so embedSnippet is
  // called again for the next one.
  const [, renewSnippet] = useReducer((copies: number) => copies + 1, 0);
  const icon = <Code aria-hidden size={18} strokeWidth={1.75} />;

  if (hasAccess && eventId) {
    const name = t("eventDetails.openEmbeds");
    return (
      <OverlayTrigger tooltip={name} placement="right" offsetValue={6}>
        <Link to={`/event/${eventId}/embeds`} aria-label={name} className="tw:text-ink-soft tw:hover:text-ink">
          {icon}
        </Link>
      </OverlayTrigger>
    );
  }
  const text = embedSnippet(slug, appConfig.API_CONSUMER);
  return (
    <Clipboard text={text} tooltipText={copyTooltip} ariaLabel={copyTooltip} onCopy={renewSnippet}>
      {icon}
    </Clipboard>
  );
}
