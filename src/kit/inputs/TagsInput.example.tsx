/*
 * Draws a demo form whose state holds the codes, the phone number, the name, the slug and the
 * currency; each field gets its value from there and writes it back through its change handler.
 * Typing in the name field also gives the slug field a new suggestion. The three currency
 * selectors share one piece of state, so a choice in one of them shows in the others.
 */
import { useState } from "react";
import { AutosizeInput } from "./AutosizeInput";
import { AutoSlugField } from "../form/AutoSlugField";
import { CurrencySelector } from "../select/CurrencySelector";
import { FormControl } from "../form/FormControl";
import { PhoneInput } from "../phone/PhoneInput";
import { TagsInput } from "./TagsInput";

/**
 * Stands outside the component so that the objects stay the same from render to render, and the
 * one held in state remains one of those on offer.
 */
const currencies = [{ currency: "GBP" }, { currency: "EUR" }, { currency: "USD" }];

export default function TagsInputExample() {
  const [tags, setTags] = useState(["EARLYBIRD", "VIP", "CREW-2031"]);
  const [phone, setPhone] = useState("+442079460123");
  const [name, setName] = useState("Harbour Lights");
  const [slug, setSlug] = useState("");
  const [currency, setCurrency] = useState(currencies[0]);
  return (
    <div className="tw:grid tw:items-start tw:gap-5 tw:md:grid-cols-2">
      <FormControl label="Codes" htmlFor="codes" hint="Enter or a space adds a code.">
        <TagsInput
          id="codes"
          value={tags}
          onChange={setTags}
          validateTag={(tag) => (tag.length < 3 ? "Too short." : null)}
        />
      </FormControl>
      <FormControl label="Phone number" htmlFor="phone" hint={phone}>
        <PhoneInput id="phone" value={phone} onChange={setPhone} />
      </FormControl>
      <AutoSlugField
        label="Address"
        required
        baseUrl="kestrune.example/e/"
        suggestion={name}
        value={slug}
        onChange={setSlug}
      />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:self-end">
        <AutosizeInput aria-label="Name" value={name} onChange={(event) => setName(event.target.value)} />
        <CurrencySelector currencyOptions={currencies} value={currency} onChange={setCurrency} />
        <CurrencySelector variant="dropdown" currencyOptions={currencies} value={currency} onChange={setCurrency} />
        <CurrencySelector
          variant="dropdown"
          size="compact"
          currencyOptions={currencies}
          value={currency}
          onChange={setCurrency}
        />
      </div>
    </div>
  );
}
