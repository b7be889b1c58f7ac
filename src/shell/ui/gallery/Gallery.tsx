import { BookOpen, CookingPot, House, LayoutGrid, List, Pencil, ShoppingBasket } from "lucide-react";
import { type ReactNode, useState } from "react";
import {
  AvailabilityBadge,
  AvailabilityChip,
  BottomNav,
  BrandHeader,
  ConfirmationDialog,
  EmptyCard,
  FilterChip,
  IconButton,
  IngredientCard,
  JarEmpty,
  JarFull,
  JarLow,
  LoadedTab,
  MobileAppShell,
  type MobileAppShellProps,
  ModalDialog,
  NumberInput,
  PrimaryButton,
  RecipeCard,
  ScreenMessage,
  ScreenSection,
  SearchField,
  SecondaryButton,
  SectionCard,
  SectionHeader,
  SelectionActionBar,
  ShoppingListRow,
  ViewerDialog,
} from "..";
import { Blocks, Connections, DeviceStatus } from "./Blocks";
import butter from "./pictures/butter.webp";
import chicken from "./pictures/chicken.webp";
import egg from "./pictures/egg.webp";
import soup from "./pictures/photo-soup.webp";

const LONG_NAME = "Unsweetened desiccated coconut, lightly toasted, fine flakes";

type GalleryProps = { theme: string; layout: string | null; show: string | null };

export function Gallery({ theme, layout, show }: GalleryProps) {
  const frame: MobileAppShellProps = { theme, deviceLayout: isLayout(layout) ? layout : "phone" };
  if (show === "startup") return <MobileAppShell {...frame} interactive={false} />;
  if (show === "welcome") {
    return <MobileAppShell {...frame} interactive={false} startupExperience="animated" startupPlaying />;
  }
  return (
    <MobileAppShell {...frame}>
      <BrandHeader
        title="Provendi AI"
        onOpenMenu={() => {}}
        menuOpen={false}
        mark={<DeviceStatus />}
        status={<Connections />}
        statusPlacement="beside"
      />
      <Screen />
      {show === "message" && (
        <ScreenMessage
          outcome={{ text: `${LONG_NAME} removed from the shopping list.`, tone: "success" }}
          dismissLabel="Dismiss message"
          onDismiss={() => {}}
        />
      )}
      <Navigation />
      {show === "selection" && (
        <SelectionActionBar>
          <SecondaryButton>Cancel</SecondaryButton>
          <PrimaryButton>Add to My Pantry</PrimaryButton>
        </SelectionActionBar>
      )}
      <Dialogs show={show} />
    </MobileAppShell>
  );
}

function isLayout(layout: string | null): layout is "phone" | "tablet" | "desktop" {
  return layout === "phone" || layout === "tablet" || layout === "desktop";
}

function Screen() {
  return (
    <ScreenSection
      title="Interface kit"
      question="Every component"
      fitTitleMeta
      titleMeta={
        <div className="pv-loaded-tab-track">
          {["All ingredients", "My Pantry", "Garage freezer"].map((name) => (
            <LoadedTab
              key={name}
              name={name}
              isViewed={name === "My Pantry"}
              hint="Click to view this pantry."
              onView={() => {}}
            />
          ))}
        </div>
      }
      actions={
        <>
          <IconButton aria-label="Card view" aria-pressed="true">
            <LayoutGrid />
          </IconButton>
          <IconButton aria-label="List view">
            <List />
          </IconButton>
        </>
      }
      onTitleClick={() => {}}
      titleActionExpanded={false}
    >
      <Card title="Buttons">
        <div className="pv-cluster">
          <PrimaryButton>Primary</PrimaryButton>
          <SecondaryButton>Secondary</SecondaryButton>
          <PrimaryButton className="pv-danger">Delete</PrimaryButton>
          <SecondaryButton className="pv-danger">Remove</SecondaryButton>
          <SecondaryButton disabled>Disabled</SecondaryButton>
          <SecondaryButton className="pv-compact">Compact</SecondaryButton>
          <IconButton aria-label="Edit">
            <Pencil />
          </IconButton>
        </div>
        <PrimaryButton fullWidth loading loadingLabel="Updating shopping list">
          Update
        </PrimaryButton>
      </Card>
      <Card title="Chips and badges">
        <div className="pv-cluster">
          {(["neutral", "info", "success", "warning", "danger"] as const).map((tone) => (
            <AvailabilityChip key={tone} label={tone} tone={tone} />
          ))}
        </div>
        <div className="pv-cluster">
          {(["available", "partial", "missing", "needs-text", "unknown", "enough", "low", "empty"] as const).map(
            (state) => (
              <AvailabilityBadge key={state} state={state} />
            ),
          )}
        </div>
        <div className="pv-cluster">
          <FilterChip active tone="success">
            Ready Now (12)
          </FilterChip>
          <FilterChip tone="danger">3+ Ingredients (51)</FilterChip>
          <FilterChip tone="success" icon={<JarFull />}>
            Enough (46)
          </FilterChip>
          <FilterChip tone="warning" icon={<JarLow />}>
            Low Stock (7)
          </FilterChip>
          <FilterChip icon={<JarEmpty />}>Available to Stock (12)</FilterChip>
        </div>
      </Card>
      <Card title="Search and numbers">
        <Search />
        <Amount />
      </Card>
      <Card title="Recipe cards">
        <div className="pv-card-grid">
          <RecipeCard
            title="Slow-roasted tomato soup"
            imageUrl={soup}
            availabilityLabel="Ready Now"
            timeLabel="1 hr 10 min"
            costLabel="Approx. cost: N$ 86.40"
            onClick={() => {}}
          />
          <RecipeCard
            title="Grandmother’s slow-braised Karoo lamb shanks with apricots, cinnamon and buttery sweet-potato mash"
            availabilityLabel="4+ Ingredients Away"
            timeLabel="3 hr 45 min"
            servingsLabel="6 servings"
            onClick={() => {}}
          />
          <RecipeCard title="Toast" availabilityLabel="Needs Review" timeLabel="5 min" onClick={() => {}} />
          <RecipeCard title="Potato and leek bake" availabilityLabel="1 Ingredient Away" timeLabel="55 min" />
        </div>
      </Card>
      <Card title="Ingredient cards">
        <div className="pv-tile-grid">
          <IngredientCard name="Eggs" imageUrl={egg} quantityLabel="14" availabilityLabel="Enough" onClick={() => {}} />
          <IngredientCard
            name="Butter"
            imageUrls={["/missing.webp", butter]}
            category="Dairy & Eggs"
            quantityLabel="80 g"
            availabilityLabel="Low"
            onClick={() => {}}
          />
          <IngredientCard
            name="Chicken drumsticks"
            imageUrl={chicken}
            quantityLabel="0 g"
            availabilityLabel="Empty"
            onClick={() => {}}
          />
          <IngredientCard name={LONG_NAME} quantityLabel="1 000 000 g" availabilityLabel="Enough" onClick={() => {}} />
          <IngredientCard name="Worcestershire sauce" quantityLabel="0 ml" availabilityLabel="Empty" />
        </div>
      </Card>
      <Card title="Shopping rows">
        <ShoppingRows />
      </Card>
      <Blocks />
      <EmptyCard
        title="No recipes match this view"
        message="Try a different search, availability filter, or recipe book."
        action={<SecondaryButton>Show all saved recipes</SecondaryButton>}
      />
    </ScreenSection>
  );
}

function Card({ title, children }: { title: string; children: ReactNode }) {
  return (
    <SectionCard>
      <SectionHeader title={title} />
      <div className="pv-stack">{children}</div>
    </SectionCard>
  );
}

const RECIPES = ["Slow-roasted tomato soup", "Spaghetti with tomato and basil", "Tomato tart", LONG_NAME];

function Search() {
  const [text, setText] = useState("");
  const matches = RECIPES.filter((name) => name.toLowerCase().includes(text.toLowerCase()));
  return (
    <SearchField
      value={text}
      onChange={setText}
      countLabel={text && matches.length}
      placeholder="Search recipes"
      suggestions={matches.map((label) => ({ id: label, label, detail: "Soups / 20 min / 4 servings" }))}
      onSuggestionSelect={({ label }) => setText(label)}
    />
  );
}

function Amount() {
  const [servings, setServings] = useState(4);
  return (
    <label className="pv-inline-field">
      Cooking for
      <NumberInput
        className="pv-input pv-number-input"
        value={servings}
        onChange={(number) => setServings(Number(number))}
      />
    </label>
  );
}

const ITEMS = [
  { name: "Vegetable stock", quantityLabel: "Needed: 250 ml", packageRecommendationLabel: "Buy: 1 carton / 500 ml" },
  {
    name: LONG_NAME,
    quantityLabel: "Needed: 1.25 kg",
    packageRecommendationLabel: "Buy: 2 packages / 1 kg\nBuy: 1 package / 250 g",
    note: "Thandi’s birthday lunch",
    detailNote: "Estimated N$ 259.80 using Corner Bakery; no Harbour Market price yet.",
  },
  { name: "Basmati rice", quantityLabel: "Needed: 600 g", packageRecommendationLabel: "Buy: 1 bag / 1 kg" },
];

function ShoppingRows() {
  const [ticked, setTicked] = useState<readonly string[]>(["Basmati rice"]);
  return (
    <div>
      {ITEMS.map((item) => (
        <ShoppingListRow
          key={item.name}
          {...item}
          checked={ticked.includes(item.name)}
          onOpen={() => {}}
          onCheckedChange={(checked) =>
            setTicked(checked ? [...ticked, item.name] : ticked.filter((name) => name !== item.name))
          }
          onRemove={() => {}}
        />
      ))}
      <ShoppingListRow
        name="Paper plates"
        quantityLabel="Needed"
        showPurchaseProgress={false}
        onOpen={() => {}}
        onCheckedChange={() => {}}
      />
    </div>
  );
}

const PLACES = [
  { id: "home", icon: <House />, label: "Home" },
  { id: "pantry", icon: <JarFull />, label: "Pantry" },
  { id: "recipes", icon: <BookOpen />, label: "Recipes" },
  { id: "cook", icon: <CookingPot />, label: "Cook" },
  { id: "shop", icon: <ShoppingBasket />, label: "Shop" },
];

function Navigation() {
  const [place, setPlace] = useState("recipes");
  return <BottomNav items={PLACES} activeId={place} onChange={setPlace} />;
}

const PARAGRAPHS = Array.from({ length: 12 }, (_, at) => (
  <p key={at}>Soak the beans overnight, drain them, and simmer them gently with the bay leaf until they are tender.</p>
));

function Dialogs({ show }: { show: string | null }) {
  const [open, setOpen] = useState(show);
  const close = () => setOpen(null);
  return (
    <>
      <ViewerDialog open={open === "viewer"} title={`#14 ${LONG_NAME}`} onClose={close} footer={<Tools />}>
        {PARAGRAPHS}
      </ViewerDialog>
      <ModalDialog
        open={["dialog", "side", "long", "fit"].includes(open ?? "")}
        title="Edit ingredient"
        onClose={close}
        unsavedChanges={{ active: true }}
        sidePanelWidth={open === "side" ? 480 : undefined}
        fitVisualViewport={open === "fit"}
        footer={({ requestClose }) => (
          <>
            <SecondaryButton onClick={requestClose}>Cancel</SecondaryButton>
            <PrimaryButton onClick={close}>Save</PrimaryButton>
          </>
        )}
      >
        <div className="pv-form">
          <label className="pv-field">
            <span>Name</span>
            <input className="pv-input" defaultValue={LONG_NAME} />
          </label>
          <label className="pv-field">
            <span>Amount in grams</span>
            <NumberInput className="pv-input pv-number-input" defaultValue={250} />
          </label>
        </div>
        {(open === "long" || open === "fit") && PARAGRAPHS}
      </ModalDialog>
      <ConfirmationDialog
        open={open === "confirm"}
        title="Delete shop?"
        message="Delete Harbour Market and its delivery setup? Past shopping trips and confirmed prices remain in History."
        errorMessage="The shop could not be deleted safely. No shop was removed."
        confirmLabel="Delete Shop"
        destructive
        onCancel={close}
        onConfirm={close}
      />
    </>
  );
}

function Tools() {
  return ["Cook", "Plan", "Shop", "Edit", "Delete"].map((name) => (
    <SecondaryButton key={name} className={name === "Delete" ? "pv-danger" : undefined}>
      <Pencil />
      {name}
    </SecondaryButton>
  ));
}
