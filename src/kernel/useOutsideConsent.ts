import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { closeToast, showToast } from "@/kit/popups/toast";
import { toastRequestError } from "@/kit/values/format-error";
import { toWebAddress } from "@/kit/values/web-address";
import { isDesktop } from "./desktop";

interface OutsideConsent<Input, Name extends string> {
  /** Asks the server for the address of the consent page. */
  address: (input: Input) => Promise<string | null | undefined>;
  /** What to say when that fails and the server doesn't say why. */
  failure?: string;
  onFailure?: (failure: unknown) => void;
  /** The query parameters that the user comes back with. */
  returns?: readonly Name[];
  /** Told of them once: they leave the address, so that a reload announces nothing. */
  onReturn?: (answer: Partial<Record<Name, string>>) => void;
}

/** The notice's id. */
const AWAY = "outside-consent";

/**
 * Leaves for another service's consent page, and hears the answer. The desktop application opens that page in the
 * system's browser, where the answer arrives too; so there the page stays, says so, and reloads its figures whenever
 * its window comes back.
 */
export function useOutsideConsent<Input = void, Name extends string = never>(consent: OutsideConsent<Input, Name>) {
  const { t } = useTranslation();
  const client = useQueryClient();
  const [isAway, setAway] = useState(false);
  const leaving = useMutation({
    async mutationFn(input: Input) {
      const address = toWebAddress(await consent.address(input));
      // Without a message, for the caller's text to show.
      if (!address) throw new Error();
      if (!isDesktop()) return location.assign(address);
      window.open(address, "_blank", "noopener");
      showToast(t("continueInBrowser"), "info", { id: AWAY, autoClose: false });
      setAway(true);
    },
    onError(failure) {
      toastRequestError(failure, consent.failure);
      consent.onFailure?.(failure);
    },
  });

  useEffect(() => {
    if (!isAway) return undefined;
    function look() {
      closeToast(AWAY);
      void client.invalidateQueries();
    }
    window.addEventListener("focus", look);
    return () => {
      closeToast(AWAY);
      window.removeEventListener("focus", look);
    };
  }, [isAway, client]);

  const [query, setQuery] = useSearchParams();
  const heard = useRef<URLSearchParams>(null);
  const hear = useEffectEvent(() => {
    const names = consent.returns?.filter((name) => query.has(name)) ?? [];
    if (!names.length || heard.current === query) return;
    heard.current = query;
    const answer: Partial<Record<Name, string>> = {};
    const rest = new URLSearchParams(query);
    for (const name of names) {
      answer[name] = query.get(name) ?? "";
      rest.delete(name);
    }
    setQuery(rest, { replace: true });
    consent.onReturn?.(answer);
  });
  useEffect(() => hear(), [query]);

  return {
    leave: (input: Input) => void (leaving.isPending || leaving.mutate(input)),
    isLeaving: leaving.isPending,
  };
}
