import { useMemo, useRef } from "react";
import { flushSync } from "react-dom";
import {
  type AmountOffer,
  explainUnreadableAmount,
  listAmountOffers,
  type MeasuredFood,
  readFoodAmount,
} from "../../parsing/foodAmount";
import { AmountField, SecondaryButton } from "../../shell/ui";
import { formatPantryQuantity } from "../itemDisplay";

/** An amount, with its text as long as that can't be read or may not be what is meant. */
interface TypedAmount {
  readonly quantity: number;
  readonly text: string;
}

type FoodAmountFieldProps = {
  label: string;
  food: MeasuredFood;
  amount: TypedAmount;
  /** What to choose for amounts that this food has none of: "Liquid (ml)" where it is weighed. */
  otherChoice?: string;
  autoFocus?: boolean;
  /** Receives with it what was typed. */
  onChange: (amount: TypedAmount, typed: string) => void;
  onLeave?: () => void;
  /** Receives the answer, once the form was to be saved past the offers. */
  onAnswer?: ((quantity: number) => void) | undefined;
  children?: React.ReactNode;
};

/** Takes "2 l", "4 onions" or "3 tins". Below a number that can hardly be meant stands what probably is. */
export function FoodAmountField({
  food,
  amount,
  otherChoice,
  onChange,
  onLeave,
  onAnswer,
  children,
  ...field
}: FoodAmountFieldProps) {
  const { quantity, text } = amount;
  /** "2" is no amount on the way to "2 sacks". */
  const before = useRef(quantity);
  const offers = useMemo(() => listAmountOffers(text, food), [text, food]);
  return (
    <div className="pv-food-amount">
      <AmountField
        // A phone's keypad for numbers has no letters for "2 tins".
        inputMode="text"
        {...field}
        unit={food.unit}
        value={quantity}
        unreadText={offers.length === 0 ? text : undefined}
        read={(typed) => {
          const read = readFoodAmount(typed, food);
          if (read.kind === "unreadable") return explainUnreadableAmount(typed, food, otherChoice);
          return read.kind === "blank" ? 0 : read.quantity;
        }}
        onType={(typed) => {
          const read = readFoodAmount(typed, food);
          const isOpen = read.kind === "unreadable" || listAmountOffers(typed, food).length > 0;
          onChange({ quantity: "quantity" in read ? read.quantity : before.current, text: isOpen ? typed : "" }, typed);
        }}
        onFocus={() => {
          before.current = quantity;
        }}
        onBlur={onLeave}
      />
      {children}
      {offers.length > 0 && (
        <AmountOffers
          offers={offers}
          unit={food.unit}
          kept={onAnswer && quantity}
          onChoose={(chosen) => (onAnswer ?? ((answer) => onChange({ quantity: answer, text: "" }, "")))(chosen)}
        />
      )}
    </div>
  );
}

type AmountOffersProps = {
  offers: readonly AmountOffer[];
  unit: string;
  /** The amount as it was typed, where one of them has to be chosen now. */
  kept?: number | undefined;
  onChoose: (quantity: number) => void;
};

/** What somebody probably meant, each one tap away. */
export function AmountOffers({ offers, unit, kept, onChoose }: AmountOffersProps) {
  const format = (quantity: number) => formatPantryQuantity(quantity, unit).text;
  const isAsked = kept !== undefined;
  return (
    <fieldset className="pv-cluster" aria-label="Did you mean">
      {isAsked && <p role="alert">Did you mean one of these?</p>}
      {offers.map(({ text, quantity }, index) => (
        <SecondaryButton
          key={`${text} ${isAsked}`}
          ref={isAsked && index === 0 ? showQuestion : undefined}
          className="pv-compact"
          onClick={(event) => {
            const field = event.currentTarget.closest(".pv-food-amount")?.querySelector("input");
            const isByKey = event.detail === 0;
            flushSync(() => onChoose(quantity));
            if (isByKey) field?.focus();
          }}
        >
          {text === format(quantity) ? text : `${text} = ${format(quantity)}`}
        </SecondaryButton>
      ))}
      {isAsked && (
        <SecondaryButton className="pv-compact pv-quiet" onClick={() => onChoose(kept)}>
          Keep {kept} {unit}
        </SecondaryButton>
      )}
    </fieldset>
  );
}

function showQuestion(button: HTMLElement | null): void {
  button?.focus({ preventScroll: true });
  button?.scrollIntoView({ block: "center" });
}
