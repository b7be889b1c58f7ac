import { BookOpen, CookingPot, House, ShoppingBasket } from "lucide-react";
import type { ReactNode } from "react";
import { isPrimaryScreen, PRIMARY_SCREENS, type PrimaryScreenId } from "../navigation/screens";
import { BottomNav, JarFull } from "../ui";

const ICONS: Readonly<Record<PrimaryScreenId, ReactNode>> = {
  dashboard: <House />,
  pantry: <JarFull />,
  recipes: <BookOpen />,
  cook: <CookingPot />,
  shop: <ShoppingBasket />,
};

const ITEMS = PRIMARY_SCREENS.map(({ id, label }) => ({
  id,
  label: id === "dashboard" ? "Home" : label,
  icon: ICONS[id],
}));

type PrimaryNavigationProps = { activeScreen: PrimaryScreenId; onNavigate: (screen: PrimaryScreenId) => void };

export function PrimaryNavigation({ activeScreen, onNavigate }: PrimaryNavigationProps) {
  return <BottomNav items={ITEMS} activeId={activeScreen} onChange={(id) => isPrimaryScreen(id) && onNavigate(id)} />;
}
