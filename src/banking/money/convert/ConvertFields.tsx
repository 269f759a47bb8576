/*
 * The fields of the convert form: two linked amounts, two currencies, the rate and the agreement
 * to it. The draft holds one typed amount and the side it belongs to; the other side is filled
 * from the quote that `useHeldQuote` returns for the draft. `RateBlock` shows that same quote, and
 * ticking the box stores it in the draft as `agreed`, from where booking takes its id. It needs a
 * surrounding form whose values are a `ConversionDraft`.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { Callout } from "@/kit/status/Callout";
import { formatBankingMoney, toTypedAmount } from "../amounts";
import { BankingEventField } from "../../events/BankingEventField";
import { CurrencyField } from "../CurrencySelect";
import { isSameRate, useFxCurrencies, type FxQuote } from "../exchange";
import { useBalances } from "../useBalances";
import { problemOf, type ConversionDraft } from "./conversion";
import { RateBlock } from "./RateBlock";
import { useHeldQuote } from "./useHeldQuote";

export function ConvertFields({ brandId, mayManage }: { brandId: string; mayManage: boolean }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "convert" });
  const { values, patch } = useForm<ConversionDraft>();
  const { sellCurrency, buyCurrency } = values;
  const { balances, currencies } = useBalances(brandId);
  const offered = useFxCurrencies(brandId).data;
  const held = useHeldQuote(brandId, values);
  const { quote, isHeld } = held;
  const availableIn = (code: string) => balances.find(({ currency }) => currency === code)?.available;
  const available = availableIn(sellCurrency);
  // In minor units. A currency among the balances gives its available amount, or no limit where
  // the bank left that out; a currency that is not among them gives 0.
  const mayHold = balances.some(({ currency }) => currency === sellCurrency) ? (available?.amount ?? Infinity) : 0;
  // While there are no balances nothing is called short, although `mayHold` is 0 then. Selling
  // 25,000 with 20,000 available brings the warning, which informs but does not disable submit.
  const isShort = !!quote?.sell && balances.length > 0 && quote.sell.amount > mayHold;
  // Worked out afresh on each render instead of clearing `agreed`. When the quote is no longer
  // held, or `isSameRate` finds another rate, the box unticks although the draft still has the
  // earlier quote.
  const isAgreed = isHeld && !!values.agreed && isSameRate(values.agreed, quote);

  // The typed side shows the text just as it was entered, the other one the quote's amount. Typing
  // patches `side` and `amount` together, so with "100" on the sell side, entering "50" under buy
  // makes buy the typed side, and sell is then filled from the quote.
  const amountField = (side: "sell" | "buy", label: string) => (
    <Field name={`${side}Amount`} label={label}>
      {({ id }) => (
        <Input
          id={id}
          inputMode="decimal"
          autoComplete="off"
          placeholder={toTypedAmount({ amount: 0, currency: values[`${side}Currency`] })}
          value={values.side === side ? values.amount : toTypedAmount(quote?.[side])}
          onChange={({ target }) => patch({ side, amount: target.value })}
        />
      )}
    </Field>
  );

  // Swapping flips `side` along with the currencies, so that the typed amount stays with its
  // currency: selling 100 GBP for EUR becomes selling EUR to get 100 GBP. The agreement is
  // required just when `problemOf` finds nothing, so an incomplete draft is told about its own
  // problem first. `check` covers the case that `required` can't see, where `agreed` is filled but
  // its quote no longer counts.
  return (
    <>
      <div data-walkthrough="vault-convert-currencies" className="tw:flex tw:flex-col tw:gap-2">
        <FieldRow>
          {amountField("sell", t("youConvert"))}
          <CurrencyField
            name="sellCurrency"
            label={t("from")}
            hint={available && t("available", { amount: formatBankingMoney(available) })}
            codes={currencies}
            labelOf={(currency) =>
              availableIn(currency)
                ? t("fromOption", { currency, available: formatBankingMoney(availableIn(currency)) })
                : currency
            }
          />
        </FieldRow>
        <Button
          variant="tertiary"
          size="xs"
          className="tw:self-center"
          startIcon={<Icon name="sorting-arrows" />}
          disabled={!buyCurrency}
          onClick={() =>
            patch({
              sellCurrency: buyCurrency,
              buyCurrency: sellCurrency,
              side: values.side === "sell" ? "buy" : "sell",
            })
          }
        >
          {t("swap")}
        </Button>
        <FieldRow>
          {amountField("buy", t("youGet"))}
          <CurrencyField
            name="buyCurrency"
            label={t("to")}
            placeholder={t("chooseCurrency")}
            codes={offered?.buy.length ? offered.buy : undefined}
          />
        </FieldRow>
        <p className="tw:text-xs tw:text-ink-soft">{t("eitherSide")}</p>
      </div>
      {isShort && <Callout iconName="warning">{t("moreThanAvailable", { currency: sellCurrency })}</Callout>}
      <RateBlock draft={values} held={held} />
      {mayManage && (
        <>
          <DisclosurePanel title={t("moreOptions")}>
            <div className="tw:flex tw:flex-col tw:gap-4">
              <BankingEventField name="eventId" brandId={brandId} label={t("eventLabel")} hint={t("eventHint")} />
              <TextField
                name="reason"
                label={t("reasonLabel")}
                hint={t("reasonHint")}
                placeholder={t("reasonPlaceholder")}
                maxLength={140}
              />
            </div>
          </DisclosurePanel>
          <Field<FxQuote | null>
            name="agreed"
            required={!problemOf(values) && t("errors.agree")}
            check={() => !isAgreed && t("errors.agree")}
            data-walkthrough="vault-convert-agree"
          >
            {({ id, set }) => (
              <TwCheckbox
                id={id}
                label={t("agree")}
                checked={isAgreed}
                disabled={!isHeld}
                onChange={({ target }) => set((target.checked && quote) || null)}
              />
            )}
          </Field>
        </>
      )}
    </>
  );
}
