/*
 * Shows FormControl around inputs in their various states: required with a hint, failing, stepped
 * by arrows, disabled, small and growing. Each htmlFor repeats the id of its input, which is what
 * ties the label to it. Only the price is controlled by state here.
 */
import { Mail, Search } from "lucide-react";
import { useState } from "react";
import { FormControl } from "./FormControl";
import { Input } from "../inputs/Input";
import { Textarea } from "../inputs/Textarea";

export default function FormControlExample() {
  // Held as text, since that is what the input edits. A step turns it into a number and back: "12"
  // with a direction of 1 becomes "13", and an empty text counts as 0.
  const [price, setPrice] = useState("12");
  return (
    <div className="tw:grid tw:gap-5 tw:md:grid-cols-2">
      <FormControl label="Event name" htmlFor="name" required hint="Guests see it on their tickets.">
        <Input id="name" placeholder="Harbour Lights" />
      </FormControl>
      <FormControl label="E-mail" htmlFor="mail" error="Please enter a valid email address.">
        <Input id="mail" defaultValue="sam@" startIcon={<Mail size={16} />} />
      </FormControl>
      <FormControl label="Price" htmlFor="price" hint="Step with the arrows.">
        <Input
          id="price"
          inputMode="numeric"
          value={price}
          onChange={(event) => setPrice(event.target.value)}
          startIcon="£"
          onStep={(direction) => setPrice(String(Number(price) + direction))}
        />
      </FormControl>
      <FormControl label="Closed" htmlFor="closed">
        <Input id="closed" disabled value="Can’t be changed" />
      </FormControl>
      <FormControl label="Small" htmlFor="small">
        <Input id="small" size="sm" placeholder="Search" startIcon={<Search size={14} />} />
      </FormControl>
      <FormControl label="About" htmlFor="about">
        <Textarea id="about" autoResize placeholder="Grows with its text" />
      </FormControl>
    </div>
  );
}
