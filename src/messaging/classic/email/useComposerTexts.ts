/*
 * Chooses catalogue, key prefix and keys by whether the origin is a brand; any other type gets the
 * event texts. The word function is returned too, so callers can look up further keys, which must
 * then exist in both catalogues.
 */
import { useTranslation } from "react-i18next";
import type { Origin } from "../../email-template-service";

/** The texts that both composers have, each in its own catalogue. */
export function useComposerTexts({ type }: Origin) {
  const isBrand = type === "brand";
  const keyPrefix = isBrand ? "messaging" : "emailTicketHolders";
  const { t: word } = useTranslation(isBrand ? "brands" : "events", { keyPrefix });
  const { t } = useTranslation("marketing");
  return {
    word,
    chooseTemplate: word(isBrand ? "selectTemplateButton" : "selectFromTemplates"),
    templatesTitle: word(isBrand ? "emailTemplateTitle" : "modalEmailTemplateTitle"),
    saveAsTemplate: isBrand ? word("saveAsTemplate") : t("saveAsTemplate.title"),
    select: word(isBrand ? "selectTemplateAction" : "selectTemplate"),
  };
}
