import { lazy, Suspense } from "react";

/** What knows how numbers are written is large, and comes after the page. Without a connection the page does without. */
const Formatted = lazy(async () => {
  const format = await import("./phone-numbers").then(
    ({ formatPhoneDisplay }) => formatPhoneDisplay,
    () => String,
  );
  return { default: ({ phone }: { phone: string }) => format(phone) };
});

/** A stored number as it is written everywhere: "+44 7700 900123". */
export const PhoneText = ({ phone }: { phone: string }) => (
  <Suspense fallback={phone}>
    <Formatted phone={phone} />
  </Suspense>
);

/** A number to call. */
export const PhoneLink = ({ phone }: { phone: string }) => (
  <a href={`tel:${phone.replaceAll(/[^\d+]/g, "")}`}>
    <PhoneText phone={phone} />
  </a>
);
