import { useMutation } from "@tanstack/react-query";
import { useState, type FormEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { Input } from "@/kit/inputs/Input";
import { sentences } from "@/kit/values/sentences";
import { apiClient } from "../../api/api-client";
import { failureCode } from "../../api/failures";

const REFUSAL_TEXTS: Record<string, string> = {
  code_just_sent: "waitForNewCode",
  wrong_code: "codeDidNotWork",
  code_used_up: "codeUsedUp",
  too_many_tries: "tooManyTries",
};

interface EarlyAccessConfirmationProps {
  email: string;
  isCodeSent: boolean;
  onCodeSent: () => void;
}

/** A partner proves once, with a mailed code, that the invited address is theirs. */
export function EarlyAccessConfirmation({ email, isCodeSent, onCodeSent }: EarlyAccessConfirmationProps) {
  const { t } = useTranslation("whatsNew", { keyPrefix: "earlyAccessConfirmation" });
  const [code, setCode] = useState("");
  const [problem, setProblem] = useState<string>();
  const report = (failure: unknown, otherwise: string) => setProblem(REFUSAL_TEXTS[failureCode(failure) ?? ""] ?? otherwise);

  const send = useMutation({
    mutationFn: () => apiClient.post("me/early-access/code"),
    onMutate: () => setProblem(undefined),
    onSuccess: onCodeSent,
    onError(failure) {
      report(failure, "sendFailed");
      if (failureCode(failure) === "code_just_sent") onCodeSent();
    },
  });
  const confirm = useMutation({
    mutationFn: (digits: string) => apiClient.post("me/early-access/confirm", { code: digits }),
    onMutate: () => setProblem(undefined),
    onError: (failure) => report(failure, "checkFailed"),
  });

  function submit(event: FormEvent) {
    event.preventDefault();
    const digits = code.normalize("NFKC").replaceAll(/\s/g, "");
    if (/^\d{6}$/.test(digits)) confirm.mutate(digits);
    else setProblem("enterSixDigits");
  }

  if (confirm.isSuccess)
    return (
      <output>
        <Callout iconName="tick-circle">{t("confirmed")}</Callout>
      </output>
    );
  return (
    <Callout iconName="sparkle">
      <form onSubmit={submit} className="tw:grid tw:justify-items-start tw:gap-2">
        <b className="tw:font-semibold">{t("heading")}</b>
        <p>
          {sentences(t("explanation"), t(isCodeSent ? "codeSentTo" : "weWillSendTo", { email }))}
        </p>
        {isCodeSent && (
          <>
            <div className="tw:flex tw:gap-2">
              <Input size="sm" inputMode="numeric" autoComplete="one-time-code" aria-label={t("codeLabel")} placeholder={t("codeLabel")} value={code} onChange={({ target }) => setCode(target.value)} />
              <Button type="submit" size="sm" className="tw:shrink-0" isLoading={confirm.isPending}>
                {t("confirm")}
              </Button>
            </div>
            <p className="tw:text-ink-soft">{t("newCodeAfterAMinute")}</p>
          </>
        )}
        <Button size="sm" variant={isCodeSent ? "tertiary" : "primary"} isLoading={send.isPending} onClick={() => send.mutate()}>
          {t(isCodeSent ? "sendNewCode" : "sendCode")}
        </Button>
        {problem && (
          <p role="alert" className="tw:text-danger">
            {t(problem)}
          </p>
        )}
      </form>
    </Callout>
  );
}
