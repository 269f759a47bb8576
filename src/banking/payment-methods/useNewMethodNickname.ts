import { useEffect, useState } from "react";
import { isOutcomeUnknown } from "@/kernel/api/failures";
import { list, number, parse, record, text } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { reportApiError } from "@/kernel/store/notices";
import { browserStorage } from "@/kit/browser/stored";
import { BrandPaymentMethodService, paymentMethodsPath, type BrandPaymentMethod } from "./payment-method-service";

const Wish = record({ nickname: text, continuedId: text, otherIds: list(text), at: number });
const DAY_MS = 24 * 3600_000;

function readWish(key: string) {
  try {
    return parse(Wish, JSON.parse(browserStorage.read(key) ?? "{}"));
  } catch {
    return undefined;
  }
}

/**
 * No provider takes a nickname with a new account, and some have the user leave the page first. So the name waits on
 * this device for a day, until the method that they continue, or a new one without a name, turns up.
 */
export function useNewMethodNickname(brandId: string, methods: BrandPaymentMethod[] | undefined) {
  const key = `new-payment-method:${brandId}`;
  const [isGivenUp, setGivenUp] = useState(false);
  useEffect(() => {
    const wish = readWish(key);
    if (!methods || !wish?.nickname) return;
    const isNew = ({ id, nickname }: BrandPaymentMethod) =>
      wish.otherIds.includes(id) ? id === wish.continuedId : !nickname;
    const added = Date.now() - wish.at < DAY_MS && methods.find(isNew);
    if (added || isGivenUp) browserStorage.remove(key);
    if (!added) return;
    BrandPaymentMethodService.rename(brandId, added.id, wish.nickname)
      .then(() => refresh({ path: paymentMethodsPath(brandId) }))
      .catch(reportApiError);
  }, [brandId, key, methods, isGivenUp]);

  return {
    keep(nickname: string, continued: BrandPaymentMethod | undefined) {
      const otherIds = (methods ?? []).map(({ id }) => id);
      const wish = { nickname: nickname.trim(), continuedId: continued?.id, otherIds, at: Date.now() };
      browserStorage.write(key, JSON.stringify(wish));
      setGivenUp(false);
    },
    /** Only what is listed by now still gets the name. After a lost answer, the account may come all the same. */
    giveUp: (failure?: unknown) => setGivenUp(!isOutcomeUnknown(failure)),
  };
}
