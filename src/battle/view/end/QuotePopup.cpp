#include "battle/view/end/QuotePopup.h"

#include "app/Localised.h"
#include "engine/core/Binder.h"
#include "engine/core/World.h"
#include "engine/data/Random.h"
#include "engine/ui/ComponentTypes.h"

namespace {

Registered<WinnerPopup> winners;
Registered<LoserPopup> losers;

constexpr QuotePopup::Quote forWinners[] = {
    {"I came, I saw, I conquered.", "Julius Caesar"},
    {"Fortune favours the bold.", "Virgil"},
    {"They can because they think they can.", "Virgil"},
    {"Hard work conquers all.", "Virgil"},
    {"Courage conquers all things.", "Ovid"},
    {"To the brave, every land is home.", "Ovid"},
    {"Victorious warriors win first and then go to war.", "Sun Tzu"},
    {"Chance favours only the prepared mind.", "Louis Pasteur"},
    {"If I have seen further, it is by standing on the shoulders of giants.", "Isaac Newton"},
    {"Eureka!", "Archimedes"},
    {"Give me a place to stand, and I shall move the earth.", "Archimedes"},
    {"The readiness is all.", "William Shakespeare"},
    {"All's well that ends well.", "William Shakespeare"},
    {"Things won are done; joy's soul lies in the doing.", "William Shakespeare"},
    {"Some are born great, some achieve greatness.", "William Shakespeare"},
    {"Make haste slowly.", "Augustus"},
    {"Who conquers himself in victory conquers twice.", "Publilius Syrus"},
    {"Nothing great was ever achieved without enthusiasm.", "Ralph Waldo Emerson"},
    {"The reward of a thing well done is to have done it.", "Ralph Waldo Emerson"},
    {"Nothing succeeds like success.", "Alexandre Dumas"},
    {"Who dares nothing need hope for nothing.", "Friedrich Schiller"},
    {"Dare to be wise. Begin!", "Horace"},
    {"One more such victory, and we are undone.", "Pyrrhus of Epirus"},
    {"The Eagle has landed.", "Neil Armstrong"},
    {"Well begun is half done.", "Aristotle"},
};

constexpr QuotePopup::Quote forLosers[] = {
    {"Our greatest glory is not in never falling, but in rising every time we fall.", "Oliver Goldsmith"},
    {"Tomorrow to fresh woods, and pastures new.", "John Milton"},
    {"Perhaps one day it will be a joy to remember even this.", "Virgil"},
    {"Bear up, my heart. You have borne worse than this.", "Homer"},
    {"To err is human; to forgive, divine.", "Alexander Pope"},
    {"Hope springs eternal in the human breast.", "Alexander Pope"},
    {"If Winter comes, can Spring be far behind?", "Percy Bysshe Shelley"},
    {"What's done is done.", "William Shakespeare"},
    {"Sweet are the uses of adversity.", "William Shakespeare"},
    {"Fortune, good night: smile once more; turn thy wheel!", "William Shakespeare"},
    {"What can't be cured must be endured.", "Robert Burton"},
    {"No great thing is created suddenly.", "Epictetus"},
    {"Fire is the test of gold; adversity, of the strong.", "Seneca"},
    {"It is a rough road that leads to the heights of greatness.", "Seneca"},
    {"A journey of a thousand miles begins with a single step.", "Laozi"},
    {"Dripping water hollows out the stone.", "Ovid"},
    {"While there is life, there is hope.", "Cicero"},
    {"Whoever runs away will fight again.", "Menander"},
    {"And yet it moves.", "Galileo Galilei"},
    {"All is lost, save honour.", "Francis I of France"},
    {"Nothing is so hard that it can't be found by searching.", "Terence"},
    {"In all things it is better to hope than to despair.", "Johann Wolfgang von Goethe"},
    {"Rome was not built in one day.", "John Heywood"},
    {"By perseverance the snail reached the ark.", "Charles Spurgeon"},
    {"Slow but steady wins the race.", "Aesop"},
    {"If at first you don't succeed, try, try again.", "Thomas H. Palmer"},
};

}  // namespace

std::span<const QuotePopup::Quote> WinnerPopup::Quotes() const { return forWinners; }
std::span<const QuotePopup::Quote> LoserPopup::Quotes() const { return forLosers; }

void QuotePopup::Bind(Binder& bind) { bind("popupLabel", popupLabel)("nameLabel", nameLabel); }

void QuotePopup::GetQuoteForLabel() {
  const auto quotes = Quotes();
  const Quote& quote = quotes[Random().Index(quotes.size())];
  popupLabel->SetText(Localised::Of(quote.words));
  nameLabel->SetText("—  " + Localised::Of(quote.name));
}

// Lines as long as a tablet is wide would be hard to read.
void QuotePopup::OnEnable() {
  if (!world().IsWideScreen()) return;
  object().rect.SetAnchors({0.2f, 0.5f}, {0.8f, 0.5f});
  object().rect.SetOffsets({}, {});
}
