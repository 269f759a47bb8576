/*
 * Shows, creates and replaces the sales link of each promotion code. The codes come from the form,
 * unsaved edits included, while the tokens come from the saved promotion, joined by those
 * generated here. Before a token is requested, the links on screen are compared with the server's,
 * because a new token ends the old link. Creating and replacing share that write and differ in
 * their success message and in whether the user is asked first.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { labelled } from "@/kit/values/labelled";
import { codeKey, type PromotionFormValues } from "./promotion-form";
import { generatePromotionToken, promotionsPath, promotionsQuery, type Promotion } from "../promotion-service";

const addressOf = (token: string) => shareableAddressOf(`/promo-code-sales?${new URLSearchParams({ token })}`);

/**
 * The last match wins, so a token appended later overrides an earlier one for the same code. Codes
 * are compared by codeKey rather than letter by letter, and a code without a link gives an empty
 * string.
 */
const tokenIn = ({ promoCodeTokens }: Promotion, code: string): string =>
  promoCodeTokens.findLast((link) => codeKey(link.code) === codeKey(code))?.token ?? "";

/** Links that show one code's sales to somebody without an account. They take effect at once, without a save. */
export function CodeLinksCard({ promotion }: { promotion: Promotion }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const event = useOpenEvent();
  const { codes } = useForm<PromotionFormValues>().values;
  // Starts at the first code, or at nothing when the form has none.
  const [chosen, setChosen] = useState(codes[0]);
  // Tokens made in this card, which let a new link show even while the promotion passed in doesn't
  // hold it yet.
  const [generated, setGenerated] = useState<Promotion["promoCodeTokens"]>([]);
  // The generated tokens must come last, as tokenIn takes the last match.
  const shown = { ...promotion, promoCodeTokens: [...promotion.promoCodeTokens, ...generated] };
  const tokenOf = (code: string) => tokenIn(shown, code);
  const options = codes.map((code) => ({ value: code, label: code }));
  // A choice whose code has since been changed or removed in the form matches no option, so the
  // card asks for a code again.
  const selected = options.find(({ value }) => value === chosen);

  const generating = {
    async write(code: string) {
      // The link that a colleague has given to a partner since would stop working.
      await checkUnchanged(promotionsQuery(event.id), [shown], (all) =>
        all.flatMap((each) => (each.id === promotion.id ? [tokenIn(each, code)] : [])),
      ).catch((failure: unknown) => {
        // These tokens come last and would go on hiding whatever token the reloaded promotion
        // brings. The failure is thrown on, so no new token is requested.
        setGenerated([]);
        throw failure;
      });
      // Reached only once the check has passed; from this request on, the code's earlier link no
      // longer works.
      return generatePromotionToken(event.id, promotion.id, code);
    },
    refreshes: { path: promotionsPath(event.id) },
    onSuccess(token: string, code: string) {
      // Added at the end rather than replaced: after tokens A and then B for one code, tokenIn
      // finds B.
      setGenerated((before) => [...before, { code, token }]);
      setChosen(code);
    },
  };
  const generate = useWrite({ ...generating, success: t("trackingLinkGenerated") });
  const regenerate = useWrite({
    ...generating,
    success: t("trackingLinkRegenerated"),
    confirm: { title: t("regenerateTitle"), message: t("regenerateMessage"), confirmLabel: t("regenerateLink") },
  });

  // Gives the first reason why no link can be generated: no code chosen, a code that isn't saved
  // yet, or one that already has a link. Without an obstacle the result is an empty string, which
  // leaves the button enabled.
  function obstacleTo(code?: string) {
    if (!code) return t("generateLinkSelectCode");
    if (!promotion.codes.some((saved) => codeKey(saved) === codeKey(code))) return t("generateLinkSaveFirst");
    return tokenOf(code) && t("generateLinkAlreadyExists");
  }
  const obstacle = obstacleTo(selected?.value);
  // A token that came without its code may belong to the chosen one. Generating could then end a
  // link in use, so the button takes the write that asks for confirmation.
  const mayHaveLink = promotion.promoCodeTokens.some(({ code, token }) => token && !code);
  // Follows the form's codes, so a code removed there loses its row even before the save.
  const linked = codes.filter(tokenOf);

  return (
    <Card icon="link" title={t("linksTitle")} subtitle={t("linksHint")} contentClassName="tw:flex tw:flex-col tw:gap-2">
      <div className="tw:grid tw:gap-2 tw:sm:grid-cols-[minmax(0,1fr)_auto]">
        <Select
          ariaLabel={t("linkCode")}
          isDropdownSearchable={options.length > 10}
          options={options}
          value={selected ?? null}
          onChange={(option) => setChosen(option?.value)}
        />
        <Button
          variant="tertiary"
          data-confirms
          disabled={!!obstacle}
          isLoading={generate.isPending}
          onClick={() => selected && (mayHaveLink ? regenerate : generate).start(selected.value)}
        >
          {t("generateLink")}
        </Button>
      </div>
      {obstacle && <p className="tw:text-sm tw:text-ink-soft">{obstacle}</p>}
      {linked.length > 0 && (
        <RecordList aria-label={t("linksTitle")}>
          {linked.map((code) => (
            <RecordRow
              key={code}
              title={code}
              notes={addressOf(tokenOf(code))}
              rowMenu={[{ label: t("regenerateLink"), onClick: () => regenerate.start(code) }]}
            >
              <Clipboard text={addressOf(tokenOf(code))} ariaLabel={labelled(t("copySalesLink"), code)} />
            </RecordRow>
          ))}
        </RecordList>
      )}
      {regenerate.dialog}
    </Card>
  );
}
