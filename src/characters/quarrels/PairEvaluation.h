#pragma once

#include "entities/Character.h"
#include "world/speech/Occasions.h"

class TerritoryBorder;
struct Relation;

// One character notices another and makes up its mind about him. Nothing of it lasts but what the two remember of each
// other.
class PairEvaluation {
public:
    PairEvaluation(Character& self, Character& other, Relation& relation, float distance);
    void Run();

private:
    static constexpr float WarningReach = 800;

    void GoToAlarm();
    void Remember();

    // Quarrels that are there already, and whose side it is on
    bool SharesQuarrels() const;
    void KeepUpQuarrel();
    bool DefendsAlly() const;
    bool IsEmployerToBlame() const;
    void GiveNotice();

    // Shots
    bool Hides() const;
    bool HearsShot() const;
    void LookForShooter();
    bool IsShotAt();
    bool IsFrightened() const;
    bool IsThreatGone() const;
    void TakeFright();

    // Warnings.cpp: of its ground, and of the weapon in the player's hand
    const TerritoryBorder* CrossedBorder() const;
    void DefendTerritory(const TerritoryBorder& territory);
    void WarnOff(const TerritoryBorder& territory);
    bool ComesFarther(const TerritoryBorder& territory) const;
    void WarnOfTerritory();
    void FaceWeapon();
    void WarnOfWeapon();
    void RepeatWarning();
    void Plead();
    void RemarkWeapon();
    Lines WordsAtWeapon() const;
    bool GraceIsOver() const;
    void Provoke();
    void TurnAgainst();
    bool IsFightAboutMore() const;
    bool JoinsComrades() const;
    bool UnderstandsWeapon() const;
    void AcceptWeapon();
    bool ComesInPeace() const;
    bool SeesEmptyHands() const;
    void CalmComrades();
    bool CanTurnAround() const;
    void TurnIfStanding();

    Character& self;
    Character& other;
    Relation& relation;
    const float distance;
    const float now;
};
